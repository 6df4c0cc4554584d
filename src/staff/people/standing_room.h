#pragma once

#include "framework/engine_names.h"

// Companion and dog don't stay standing inside the player, nor the dog inside the companion.
class StandingRoom {
 public:
  bool IsMissing(const SceneObject* body);  // asked in every frame: has been for a moment
  // From under his feet, for who has walked there for a while; zero otherwise. Asked in every step.
  Vec3 WayAside(const SceneObject* body);

 private:
  float seconds_ = 0;
  float sameWaySeconds_ = 0;
  Vec3 aside_ = kZero;
};
