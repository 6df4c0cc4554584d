#pragma once

#include <functional>
#include <vector>

#include "engine/scene/project.h"
#include "framework/engine_names.h"

namespace engine {
class CharacterCapsule;
}

// Turns and moves a character and keeps it on the ground. SetDirection only applies to one physics step, so
// call it again before each.
class StaffMoveController : public Component {
 public:
  Vec3 Velocity{};  // the speed of falling; walking is not included

  StaffMoveController* InitData(float moveSpeed, float rotateSpeed);
  StaffMoveController* SetMoveSpeed(float moveSpeed);
  StaffMoveController* SetRotateSpeed(float rotateSpeed);
  StaffMoveController* SetGravity(float gravity);
  StaffMoveController* SetHeight(float height);  // also puts the capsule's lower end at the object's origin
  StaffMoveController* SetRadius(float radius);

  float MoveSpeed() const { return _moveSpeed; }
  Vec3 InitAngle() const { return _initAngle; }
  bool IsGround() const { return _isGround; }
  engine::CharacterCapsule* Controller();  // adds one if there is none

  StaffMoveController* SetDirection(Vec3 direction, float ratio);
  // When the target is at most one step at full speed away, the character jumps onto it and `callback` is
  // called.
  StaffMoveController* SetDirection(Vec3 direction, float ratio, Vec3 targetPosition,
                                    std::function<void()> callback);
  StaffMoveController* ActiveController();  // enables mover and capsule if a direction is set

  StaffMoveController* ForceSettingPosition(Vec3 position, bool autoApply = true);
  StaffMoveController* ForceSettingRotate(Quat rotation, bool autoApply = true);
  StaffMoveController* ForceSettingAngle(Vec3 eulerAngles, bool autoApply = true);
  StaffMoveController* ForceSettingScale(Vec3 localScale, bool autoApply = true);
  StaffMoveController* ApplyForceSetting();

  static void Describe(Type<StaffMoveController>& type);
  void OnWake() override;
  void OnPhysicsStep() override;

 private:
  void Rotation();
  void Move();
  bool TryMoveToTarget() const;  // only tests whether this step reaches the target
  void GravityMove();

  Ref<SceneObject> _groundCheck;  // centre of the ground probe
  float _checkRadius = 0.1f;
  engine::LayerMask _layerMask = 0;
  float _moveSpeed = 2;
  float _rotateSpeed = 720;
  float _gravity = -10;
  bool _isGround = false;
  Ref<engine::CharacterCapsule> _ctr;
  Vec3 _initAngle{};
  Vec3 _direction{};
  float _ratio = 0;
  Vec3 _targetPosition{};
  bool _hasTargetPosition = false;
  bool _isMoveToTarget = false;
  std::function<void()> _cbk;
  std::vector<Collider*> probed_;  // only valid right after a probe; reused to avoid allocations
};
