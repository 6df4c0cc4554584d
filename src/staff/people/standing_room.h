#pragma once

#include "framework/engine_names.h"

class StaffAIBase;
class StaffMoveController;

// Companion and dog don't stay standing inside the player, nor the dog inside the companion.
class StandingRoom {
 public:
  bool IsMissing(const SceneObject* body);  // asked in every frame: has been for a moment
  // One step along his way, or aside when he has walked under the player's feet for a while.
  void Steer(StaffAIBase& planner, StaffMoveController* mover);

 private:
  Vec3 WayAside(const SceneObject* body);  // zero while he keeps to his way

  float seconds_ = 0;
  float sameWaySeconds_ = 0;
  Vec3 aside_ = kZero;
};
