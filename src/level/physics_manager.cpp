/*
 * Remembers the engine's physics settings at Init, so that Reset can restore them after a preset.
 * Init must run before a preset is applied, or the preset would be remembered as the initial
 * state.
 */
#include "level/physics_manager.h"

#include "engine/physics/physics.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

using engine::Physics;
using engine::Time;

namespace {

struct Preset {
  float sleepThreshold = 0.005f;
  float fixedDeltaTime = 0.02f;
  int solverIterations = 6;
};

// At 0.02 seconds a step there are 50 steps per second, each with a single solver iteration.
constexpr Preset kCollectGarbage{.sleepThreshold = 0.02f, .fixedDeltaTime = 0.02f, .solverIterations = 1};
engine::PerRun<Preset> atLaunch;

void Apply(const Preset& preset) {
  Physics::SetSleepThreshold(preset.sleepThreshold);
  Time::SetStepSeconds(preset.fixedDeltaTime);
  Physics::SetSolverIterations(preset.solverIterations);
}

}  // namespace

void PhysicsManager::Init() {
  *atLaunch = {Physics::SleepThreshold(), Time::StepSeconds(), Physics::SolverIterations()};
}
void PhysicsManager::Reset() { Apply(atLaunch); }
void PhysicsManager::SetStepCollectGarbage() { Apply(kCollectGarbage); }
