#pragma once

// The physics settings as they were at launch, so that a step's own preset can be undone.
class PhysicsManager {
 public:
  static void Init();
  static void Reset();
  static void SetStepCollectGarbage();  // for many small bodies: fast but less exact
};
