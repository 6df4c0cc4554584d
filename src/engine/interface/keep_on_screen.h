#pragma once

#include "engine/scene/component.h"
#include "engine/scene/maths.h"

namespace engine {

// For the box of a bubble or tip that belongs to a point in the world. While that point is visible, the whole
// box stays inside the screen. When the point leaves the screen, so does the box. Shapes marked "tail" are
// moved back towards the point, as far as the box reaches. This only changes where the box is drawn and
// touched, not its position.
class KeepOnScreen : public Component {
 public:
  Vec2 Shift() const { return shift_; }           // in its parent's space
  float TailShift() const { return tailShift_; }  // moves the tail back, along the box's own x axis

  static void FollowAll();  // for the interface module, after the cameras have moved
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Follow();
  Vec2 WayInside() const;

  Vec2 shift_{};
  float tailShift_ = 0;
};

}  // namespace engine
