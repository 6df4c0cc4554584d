#pragma once

#include <limits>

#include "framework/engine_names.h"

// Foam, a motor, a pose: what would flicker if it followed a tool's every bite. It neither comes nor goes for
// less than a while.
class Steady {
 public:
  // Once a frame; gives whether it is there. It may outlast the wish by the seconds that it lingers.
  bool Follow(bool wanted, float leastSeconds, float lingers = 0) {
    sinceWish_ = wanted ? 0 : sinceWish_ + Time::Frame();
    sinceChange_ += Time::Frame();
    const bool isDue = wanted || sinceWish_ < lingers;
    if (isDue != isThere_ && sinceChange_ >= leastSeconds) {
      isThere_ = isDue;
      sinceChange_ = 0;
    }
    return isThere_;
  }

  // For what a thumb keeps going while he works: it comes at once, and bridges the moment in which the stick
  // reads 0 as the thumb turns back.
  bool FollowStick(bool isPushed, bool isWorking = true) {
    return isWorking ? Follow(isPushed, 0, 0.25f) : Rest();
  }

  // At once, as when the game is frozen; and it may come back as soon. Gives false.
  bool Rest() {
    *this = {};
    return false;
  }

  bool IsThere() const { return isThere_; }

 private:
  static constexpr float kLongAgo = std::numeric_limits<float>::infinity();

  bool isThere_ = false;
  float sinceWish_ = kLongAgo, sinceChange_ = kLongAgo;  // seconds
};
