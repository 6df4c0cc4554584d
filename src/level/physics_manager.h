#pragma once

// Switches between the physics settings at launch and a preset for one kind of work.
class PhysicsManager {
 public:
  static void Init();
  static void Reset();
  static void SetStepCollectGarbage();  // for many small bodies: fast but less exact
};
