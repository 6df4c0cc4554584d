#pragma once

#include "framework/engine_names.h"

// Companion and dog don't stay standing inside the player, nor the dog inside the companion.
class StandingRoom {
 public:
  bool IsMissing(const SceneObject* body);  // asked in every frame: has been for a moment
  // From under his feet, for who walks where he walks; zero while that isn't so.
  static Vec3 WayAside(const SceneObject* body);

 private:
  float seconds_ = 0;
};
