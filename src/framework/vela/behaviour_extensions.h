#pragma once

#include <functional>

#include "framework/engine_names.h"

// Runs an action later, in a routine of `behaviour`. If the routine is stopped first, the action never runs.
class BehaviourExtensions {
 public:
  // Always returns before the action runs. Game code just writes `Delay(this, seconds, action)`.
  static RoutineHandle Delay(Component* behaviour, float seconds, std::function<void()> action) {
    return engine::Delay(behaviour, seconds, std::move(action));
  }

  // With 0 frames, the action runs before this returns.
  static RoutineHandle DelayFrameCount(Component* behaviour, int frameCount, std::function<void()> action) {
    return behaviour->StartRoutine(DelayFrameRoutine(frameCount, std::move(action)));
  }

 private:
  static Routine DelayFrameRoutine(int frameCount, std::function<void()> action) {
    for (; frameCount > 0; --frameCount) co_await NextFrame();
    action();
  }
};

struct Vector3Extension {
  static Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
  static Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
  static Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
};
