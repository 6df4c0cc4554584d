#pragma once

// Switches between the initial physics settings and a preset for one kind of work.
class PhysicsManager {
 public:
  static void Init();
  static void Reset();
  static void SetStepCollectGarbage();  // for many small bodies: fast but less exact
};
