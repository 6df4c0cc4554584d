#pragma once

#include "framework/engine_names.h"

// Beside the map camera's follow point. While that is given over to the finger, the ground sticks to the
// finger and rolls on a little when it is let go. The wheel and the up and down keys move it too.
class MapDrag : public Component {
 public:
  void OnLateFrame() override;  // after the follow point has taken the camera's place

 private:
  bool isHeld_ = false;
  Vec3 speed_{};
};
