#pragma once

#include "framework/engine_names.h"

// A boom across the street where the player can go no further. It is up during stories, and until their cars
// have left. It lies along its own z, with the hinge at its origin.
class RoadBarrier : public Component {
 public:
  void OnFrame() override;

 private:
  float degrees_ = 0, secondsUp_ = 0;
};
