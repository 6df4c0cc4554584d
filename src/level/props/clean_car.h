#pragma once

#include "framework/engine_names.h"

namespace engine {
class Animator;
class RigidBody;
}  // namespace engine

// A small cleaning car. Once the player touches its trigger, its driver appears and the joystick steers it.
class CleanCar : public Component {
 public:
  void Init();  // its current position becomes its parking place
  void RoleShow();
  void RoleHide();
  void EngineOff();  // also puts it back on its parking place
  float SoHappy();   // returns the length of the cheer in seconds; the car can't be driven meanwhile
  void HappyEnd();
  bool IsMoveForward() const { return isMoveForward; }

  Ref<SceneObject> role_trans;  // the driver
  Ref<engine::Animator> role_animator;
  bool needBackControl = false;  // if the joystick points behind the car as it sets off, it reverses

  static void Describe(Type<CleanCar>& type);
  void OnStart() override;
  void OnPhysicsStep() override;
  void OnTriggerEnter(Collider* other) override;

 private:
  enum class MoveState { Idle, Forward, Back };

  void Drive(float ratio, float angle);
  void SetMoveState(MoveState state, float animationSpeed = 1);
  void Animate(std::string_view trigger, float speed = 1) const;

  float rotationSpeed = 1, moveSpeed = 1;
  float rotationSpeed_back = 0.5f, moveSpeed_back = 1;
  Vec3 initPos{};
  Quat initRot = kNoRotation;
  Ref<engine::RigidBody> m_rigidbody;
  bool isMoving = false;  // the joystick is held, or the player's path planner is on
  bool isMoveForward = true;
  bool isHapping = false;
  MoveState moveState = MoveState::Idle;
};

// Switches off a cleaning car that drives into its trigger.
class GetTrashBagTrigger : public Component {
 public:
  void OnTriggerEnter(Collider* other) override;
};
