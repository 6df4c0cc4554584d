#pragma once

#include <limits>

#include "framework/engine_names.h"

// Debounces an on/off state, such as foam, a motor or a pose, that would otherwise flicker while a tool
// works.
class Debouncer {
 public:
  // Call it once a frame; returns whether the state is on. "On" and "off" each last at least `minSeconds`,
  // and "on" lasts until `wanted` has been false for `lingers` seconds.
  bool Update(bool wanted, float minSeconds, float lingers = 0) {
    sinceWish_ = wanted ? 0 : sinceWish_ + Time::FrameSeconds();
    sinceChange_ += Time::FrameSeconds();
    const bool isDue = wanted || sinceWish_ < lingers;
    if (isDue != isOn_ && sinceChange_ >= minSeconds) {
      isOn_ = isDue;
      sinceChange_ = 0;
    }
    return isOn_;
  }

  // For states that are on while the player works by pushing the stick. They start at once, and stay on for
  // the moment in which the stick reads 0 while the thumb changes direction.
  bool UpdateFromStick(bool isPushed, bool isWorking = true) {
    return isWorking ? Update(isPushed, 0, 0.25f) : SwitchOff();
  }

  // Switches off at once, for example when the game is frozen. The next Update may switch it on again.
  // Returns the new state, which is always false.
  bool SwitchOff() {
    *this = {};
    return false;
  }

  bool IsOn() const { return isOn_; }

 private:
  static constexpr float kLongAgo = std::numeric_limits<float>::infinity();

  bool isOn_ = false;
  float sinceWish_ = kLongAgo, sinceChange_ = kLongAgo;  // seconds
};
