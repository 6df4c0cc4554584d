#pragma once

#include "framework/engine_names.h"

// Reports when another part of the day begins, so that a recording can be followed.
class MomentLogger : public Component {
 public:
  static MomentLogger* Begin();  // it outlives scenes

  std::function<void(float second, const std::string& moment)> onMoment;

  void OnFrame() override;

 private:
  std::string moment_;
};
