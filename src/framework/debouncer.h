#pragma once

#include <limits>

#include "framework/engine_names.h"

// Foam, a motor, a pose: what would flicker if it followed a tool's every bite. It neither comes nor goes for
// less than a while.
class Debouncer {
 public:
  // Once a frame; gives whether it is there. It may outlast the wish by the seconds that it lingers.
  bool Update(bool wanted, float minSeconds, float lingers = 0) {
    sinceWish_ = wanted ? 0 : sinceWish_ + Time::Frame();
    sinceChange_ += Time::Frame();
    const bool isDue = wanted || sinceWish_ < lingers;
    if (isDue != isOn_ && sinceChange_ >= minSeconds) {
      isOn_ = isDue;
      sinceChange_ = 0;
    }
    return isOn_;
  }

  // For what a thumb keeps going while he works: it comes at once, and bridges the moment in which the stick
  // reads 0 as the thumb turns back.
  bool UpdateFromStick(bool isPushed, bool isWorking = true) {
    return isWorking ? Update(isPushed, 0, 0.25f) : Rest();
  }

  // At once, as when the game is frozen; and it may come back as soon. Gives false.
  bool Rest() {
    *this = {};
    return false;
  }

  bool IsOn() const { return isOn_; }

 private:
  static constexpr float kLongAgo = std::numeric_limits<float>::infinity();

  bool isOn_ = false;
  float sinceWish_ = kLongAgo, sinceChange_ = kLongAgo;  // seconds
};
