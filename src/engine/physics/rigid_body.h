#pragma once

#include <memory>

#include "engine/scene/scene_object.h"

namespace engine {

namespace physics {
struct Body;
}

// Flags for RigidBody::SetLocks, along and about the world's axes.
enum AxisLock {
  kLockPositionX = 2,
  kLockPositionY = 4,
  kLockPositionZ = 8,
  kLockRotationX = 16,
  kLockRotationY = 32,
  kLockRotationZ = 64,
  kLockPosition = kLockPositionX | kLockPositionY | kLockPositionZ,
  kLockRotation = kLockRotationX | kLockRotationY | kLockRotationZ,
};

// Joins the colliders on its object and below into one body; their contacts are also reported to its object.
// Unless it is kinematic, or its object has a CharacterCapsule, it is dynamic: it falls, is pushed and moves
// its object. Setting the object's position moves the body too. It collides on the layer of its first
// solid collider.
class RigidBody : public Component {
 public:
  static constexpr bool kOnePerObject = true;  // adding another returns the existing one

  RigidBody();
  ~RigidBody() override;

  float Mass() const { return mass_; }
  float Drag() const { return drag_; }
  float AngularDrag() const { return angularDrag_; }
  bool UsesGravity() const { return useGravity_; }
  bool IsKinematic() const { return kinematic_; }
  int Locks() const { return locks_; }
  void SetMass(float mass);
  void SetDrag(float drag);
  void SetAngularDrag(float drag);
  void SetUseGravity(bool useGravity);
  void SetKinematic(bool kinematic);  // a kinematic body has no velocity and can't be given one
  void SetLocks(int locks);

  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);
  void SetAngularVelocity(Vec3 velocity);
  void Push(Vec3 acceleration);  // accelerates the body for one step, whatever its mass
  void AddImpulse(Vec3 impulse);
  // Call it from OnPhysicsStep; the turn is then drawn smoothly. It also turns the body about locked axes.
  void TurnTo(Quat rotation);

  bool IsSleeping() const;  // kinematic, or at rest for half a second
  void WakeUp();

  static void Describe(Type<RigidBody>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnMoved() override;

  physics::Body& State() const { return *body_; }  // only for the engine

 private:
  void Retune();

  float mass_ = 1;
  float drag_ = 0;
  float angularDrag_ = 0.05f;
  bool useGravity_ = true;
  bool kinematic_ = false;
  int locks_ = 0;
  std::unique_ptr<physics::Body> body_;
};

}  // namespace engine
