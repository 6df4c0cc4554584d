#pragma once

#include "framework/engine_names.h"

// Many tap twice: the second tap isn't meant for what the first has opened under the finger.
class SecondTap {
 public:
  void Await() { openedAt_ = Time::Real(); }
  bool IsDue() const { return Time::Real() - openedAt_ < kSeconds; }

 private:
  static constexpr float kSeconds = 0.3f;

  float openedAt_ = -kSeconds;
};
