#pragma once

#include "framework/engine_names.h"

// Lets the player drag the map, by moving the parent of its camera. The ground sticks to the finger, and
// rolls on a little after the release. The wheel and the up and down keys move the map too.
class MapDrag : public Component {
 public:
  void OnLateFrame() override;  // runs after Src_CameraFollowRoleMove

 private:
  bool isHeld_ = false;
  Vec3 speed_{};
};
