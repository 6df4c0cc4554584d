#pragma once

#include "framework/engine_names.h"

// A barrier across the street, where the player can go no further. It is open during stories, and until their
// cars have left. The boom lies along its own z axis, with the hinge at its origin.
class RoadBarrier : public Component {
 public:
  void OnFrame() override;

 private:
  float degrees_ = 0, secondsUp_ = 0;
};
