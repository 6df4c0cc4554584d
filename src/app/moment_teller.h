#pragma once

#include "framework/engine_names.h"

// Tells when another moment of the day begins, so that a recording can be read.
class MomentTeller : public Component {
 public:
  static MomentTeller* Begin();  // it outlives scenes

  std::function<void(float second, const std::string& moment)> onMoment;

  void OnFrame() override;

 private:
  std::string moment_;
};
