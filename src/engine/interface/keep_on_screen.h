#pragma once

#include "engine/scene/component.h"
#include "engine/scene/maths.h"

namespace engine {

// For the box of a bubble or tip over the world. The box stays inside the screen while the point that it
// belongs to is visible, and leaves the screen along with that point. Shapes marked "tail" still point there,
// as far as the box reaches. This only changes where the box is drawn and touched, not its placement.
class KeepOnScreen : public Component {
 public:
  Vec2 Shift() const { return shift_; }           // in its parent's space
  float TailShift() const { return tailShift_; }  // in the opposite direction, along its own x axis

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
