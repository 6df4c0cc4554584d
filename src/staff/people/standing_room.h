#pragma once

#include "framework/engine_names.h"

// Companion and dog don't stay standing inside the player, nor the dog inside the companion.
class StandingRoom {
 public:
  bool IsMissing(const SceneObject* body);  // asked in every frame: has been for a moment

 private:
  float seconds_ = 0;
};
