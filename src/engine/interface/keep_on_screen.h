#pragma once

#include "engine/scene/component.h"
#include "engine/scene/maths.h"

namespace engine {

// On the box of a bubble or tip that hangs over the world. While the place that it points at is in sight, the
// box stays inside the screen; then it leaves with that place. Shapes marked "tail" go on pointing there as
// far as the box reaches. This only changes where it is seen and touched: its placement stays the game's.
class KeepOnScreen : public Component {
 public:
  Vec2 Shift() const { return shift_; }           // in its parent's space
  float TailShift() const { return tailShift_; }  // back along its own x

  static void FollowAll();  // for the module, after the cameras have moved
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Follow();
  Vec2 WayInside() const;

  Vec2 shift_{};
  float tailShift_ = 0;
};

}  // namespace engine
