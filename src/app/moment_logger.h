#pragma once

#include "framework/engine_names.h"

// Reports the start of each part of the day, as a table of contents for a recording.
class MomentLogger : public Component {
 public:
  static MomentLogger* Begin();  // it outlives scenes

  std::function<void(float second, const std::string& moment)> onMoment;

  void OnFrame() override;

 private:
  std::string moment_;
};
