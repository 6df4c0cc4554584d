/*
 * Stores a body's settings and velocity and marks in its physics::Body what the solver doesn't
 * know yet. Enabling goes through SetKinematic, which decides whether the body is dynamic, and
 * then has the world regroup the object's colliders.
 */
#include "engine/physics/rigid_body.h"

#include "engine/assets/describe.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/solver.h"
#include "engine/physics/world.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/time.h"

namespace engine {

using physics::World;

RigidBody::RigidBody() : body_(std::make_unique<physics::Body>(*this)) {}
RigidBody::~RigidBody() = default;

// Also wakes the body, because new settings such as gravity have no effect on a sleeping one.
void RigidBody::Retune() { body_->retuned = body_->woken = true; }

void RigidBody::SetMass(float mass) {
  mass_ = mass;
  Retune();
}

void RigidBody::SetDrag(float drag) {
  drag_ = drag;
  Retune();
}

void RigidBody::SetAngularDrag(float drag) {
  angularDrag_ = drag;
  Retune();
}

void RigidBody::SetUseGravity(bool useGravity) {
  useGravity_ = useGravity;
  Retune();
}

void RigidBody::SetLocks(int locks) {
  locks_ = locks;
  Retune();
}

void RigidBody::SetKinematic(bool kinematic) {
  kinematic_ = kinematic;
  if (kinematic) body_->velocity = body_->angularVelocity = kZero;
  // While the body is inactive, this is left to OnEnable, which calls SetKinematic again.
  if (IsActive()) World::Current().SetDynamic(*body_, !kinematic && !Get<CharacterCapsule>());
}

Vec3 RigidBody::Velocity() const { return body_->velocity; }

void RigidBody::SetVelocity(Vec3 velocity) {
  // The squared length also overflows for finite but huge values: a component of 1e20 gives 1e40,
  // more than a float holds.
  if (kinematic_ || !std::isfinite(SquaredLength(velocity))) return;
  body_->velocity = velocity * physics::FreeAxes(locks_, kLockPositionX);
  WakeUp();
}

void RigidBody::SetAngularVelocity(Vec3 velocity) {
  if (kinematic_ || !std::isfinite(SquaredLength(velocity))) return;
  body_->angularVelocity = velocity * physics::FreeAxes(locks_, kLockRotationX);
  WakeUp();
}

// An acceleration of 10 over a step of 0.02 seconds adds 0.2 to the velocity.
void RigidBody::Push(Vec3 acceleration) { SetVelocity(Velocity() + acceleration * Time::StepSeconds()); }
void RigidBody::AddImpulse(Vec3 impulse) { SetVelocity(Velocity() + impulse / mass_); }

void RigidBody::TurnTo(Quat rotation) {
  const InterpolatedMove move(Object());
  Object()->SetRotation(rotation);
}

// Also returns true for a body that is at rest but still awake in the solver. The solver only puts whole
// heaps to sleep, so one moving piece can keep hundreds awake.
bool RigidBody::IsSleeping() const {
  if (!body_->dynamic) return true;
  // A body waiting to be built or woken counts as awake, although the solver doesn't show it yet.
  if (!body_->simulated || body_->woken) return false;
  return !body_->simulated->isActive() ||
         body_->simulated->getDeactivationTime() > physics::kSecondsToFallAsleep;
}

void RigidBody::WakeUp() { body_->woken = true; }

void RigidBody::OnEnable() {
  SetKinematic(kinematic_);
  World::Current().Regroup(Object());
}

void RigidBody::OnDisable() { World::Current().Remove(*body_); }
void RigidBody::OnMoved() { body_->moved = true; }

void RigidBody::Describe(Type<RigidBody>& type) {
  type.Fields<&RigidBody::mass_, &RigidBody::drag_, &RigidBody::angularDrag_, &RigidBody::useGravity_,
              &RigidBody::kinematic_, &RigidBody::locks_>();
}
DESCRIBED(RigidBody);

}  // namespace engine
