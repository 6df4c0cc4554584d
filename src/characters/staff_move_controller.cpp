/*
 * Carries out one movement order per physics step: turn, walk or land on the target, then stand on
 * the ground or fall. SetDirection stores the order, and OnPhysicsStep clears it after use.
 * Walking goes through the capsule, while the last bit to a target sets the position directly. A
 * probe around the feet finds the ground, and the highest suitable collider determines the height.
 */
#include "characters/staff_move_controller.h"

#include "engine/assets/describe.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawn_place.h"
#include "framework/tag_layer.h"

using engine::CharacterCapsule;
using engine::LayerBit;
using engine::Physics;

namespace {
constexpr int kUsualGrounds = 8;  // initial capacity for the colliders under the feet

constexpr float kDefaultRadius = 0.5f;
constexpr float kDefaultHeight = 2;
constexpr float kMinSkin = 0.01f;
constexpr float kMaxSkin = 0.08f;
constexpr float kFootClearance = 0.01f;
constexpr float kOnTopWithin = 1e-4f;

// For forward (0, 0, 1) and direction (1, 0, 0), y is 1, so the result is true. Straight ahead and
// straight behind give 0 and also count as right.
bool LiesToTheRight(Vec3 forward, Vec3 direction) { return glm::cross(forward, direction).y >= 0; }

// Returns the height at which feet near this point stand on the collider.
float GroundHeight(const Collider& ground, Vec3 feet) {
  const SceneObject& object = *ground.Object();
  // For a collider that isn't convex, the object's origin is taken as the floor. The clearance is
  // already added here; for convex colliders, GravityMove adds it.
  if (!ground.IsConvex()) return object.Position().y + kFootClearance;

  const Vec3 point = ground.ClosestPoint(feet);
  const Vec3 outward = Normalise(point - object.Position());
  if (glm::dot(object.Up(), outward) >= 0 || outward.y >= 0) return point.y;
  // The point nearest to the feet is below the object's origin. It may still be on top, because some floors
  // have their origin at or above their top. Otherwise, adding the object's height lifts the feet onto it.
  const Bounds bounds = ground.WorldBounds();
  // For a box 0.2 high with its top at 1, a nearest point at 0.8 is raised to 1, while one at 1
  // stays.
  return point.y >= bounds.max.y - kOnTopWithin ? point.y : point.y + bounds.Size().y;
}

}  // namespace

void StaffMoveController::OnWake() {
  probed_.reserve(kUsualGrounds);
  _initAngle = kForward;
  // Sets the radius to its present value, so that the skin width is derived from it.
  SetRadius(Controller()->Radius());
  if (!_groundCheck) _groundCheck = Object();
  // A mask of 0 means that none was chosen.
  if (_layerMask == 0) {
    _layerMask = LayerBit(TagLayer::layer_PHY_Stand_Tile()) | LayerBit(TagLayer::layer_Default()) |
                 LayerBit(TagLayer::layer_Nav_Plane());
  }
}

// Other components may call this before OnWake.
CharacterCapsule* StaffMoveController::Controller() {
  if (!_ctr) _ctr = Get<CharacterCapsule>();
  if (!_ctr) {
    // _ctr must be set before the next line, because SetRadius and SetHeight call Controller again
    // and would otherwise recurse without end.
    _ctr = Add<CharacterCapsule>();
    SetRadius(kDefaultRadius)->SetHeight(kDefaultHeight);
  }
  return _ctr;
}

void StaffMoveController::OnPhysicsStep() {
  if (!_ctr || !_ctr->IsEnabled()) return;
  const engine::InterpolatedMove smoothed(Object());
  Rotation();
  Move();
  // Without a new order, the next step applies only gravity. An order given inside the callback is
  // cleared here too, because Move has already run the callback.
  _cbk = nullptr;
  _hasTargetPosition = false;
  _direction = kZero;
  _ratio = 0;
}

void StaffMoveController::Rotation() {
  if (_direction == kZero) return;
  const Vec3 forward = Object()->Forward();
  const bool right = LiesToTheRight(forward, _direction);
  const Vec3 turned = engine::AngleAxis(_rotateSpeed * Time::StepSeconds() * (right ? 1 : -1), kUp) * forward;
  // At 720 degrees per second and steps of 0.02 s, a turn is 14.4 degrees. If the direction is
  // only 10 degrees to the right, it lies to the left after the turn, so the character faces it
  // exactly instead of swinging around it.
  const bool overshoots = LiesToTheRight(turned, _direction) != right;
  Object()->SetRotation(LookRotation(overshoots ? _direction : turned));
}

void StaffMoveController::Move() {
  if (_hasTargetPosition) {
    _isMoveToTarget = TryMoveToTarget();
    if (_isMoveToTarget) {
      // Keeps the character's own height, since the target's y may differ from the height at which
      // it stands.
      const Vec3 stop(_targetPosition.x, Object()->Position().y, _targetPosition.z);
      Object()->SetPosition(stop);
      _hasTargetPosition = false;
      // The callback is moved out of _cbk first, so it stays alive even if it calls SetDirection
      // and replaces _cbk. Gravity is skipped in this step.
      if (const std::function<void()> callback = std::exchange(_cbk, nullptr)) callback();
      return;
    }
  }
  _ctr->Move(_direction * _moveSpeed * Time::StepSeconds() * _ratio);
  GravityMove();
}

bool StaffMoveController::TryMoveToTarget() const {
  // At speed 2 and steps of 0.02 s, the target counts as reached within 0.04. Without this, the
  // character could step past it and have to turn back.
  return Length(Flat(_targetPosition - Object()->Position())) <=
         std::max(_moveSpeed * Time::StepSeconds(), 0.0f);
}

void StaffMoveController::GravityMove() {
  const Vec3 feet = (_groundCheck ? _groundCheck.Get() : Object())->Position();
  // _isGround takes the result of the probe as it is, before the loop below leaves out colliders.
  _isGround = Physics::OverlapSphere(feet, _checkRadius, probed_, _layerMask);

  // Stays empty while Velocity.y is positive, so the ground doesn't stop a character that is
  // rising.
  std::optional<float> best;
  for (const Collider* ground : probed_) {
    // Skips its own capsule: a character on a ground layer would stand on it and rise forever.
    if (Velocity.y > 0 || ground->IsTrigger() || ground->Object()->IsWithin(Object())) continue;
    const float height = GroundHeight(*ground, feet);
    if (!best || *best < height) best = ground->IsConvex() ? height + kFootClearance : height;
  }
  if (best) {
    // Moves the feet up or down to the ground in one step. Clearing the speed afterwards lets the
    // next fall start from rest.
    _ctr->Move({0, *best - feet.y, 0});
    Velocity.y = 0;
    return;
  }
  // The speed changes before the move: from rest, with gravity -10 and a step of 0.02 s, it
  // becomes -0.2 and the character drops 0.004.
  Velocity.y += _gravity * Time::StepSeconds();
  _ctr->Move(Velocity * Time::StepSeconds());
}

StaffMoveController* StaffMoveController::SetDirection(Vec3 direction, float ratio) {
  _direction = Normalise(direction);
  _ratio = ratio;
  return ActiveController();
}

StaffMoveController* StaffMoveController::SetDirection(Vec3 direction, float ratio, Vec3 targetPosition,
                                                       std::function<void()> callback) {
  // The overload without a target leaves these fields alone, so a target set earlier in the same
  // step remains.
  _hasTargetPosition = true;
  _targetPosition = targetPosition;
  _cbk = std::move(callback);
  return SetDirection(direction, ratio);
}

StaffMoveController* StaffMoveController::ActiveController() {
  // A zero direction leaves mover and capsule as they are, so stopping never wakes a disabled
  // character.
  if (_direction == kZero) return this;
  Controller()->SetEnabled(true);
  SetEnabled(true);
  return this;
}

StaffMoveController* StaffMoveController::InitData(float moveSpeed, float rotateSpeed) {
  return SetMoveSpeed(moveSpeed)->SetRotateSpeed(rotateSpeed);
}

StaffMoveController* StaffMoveController::SetMoveSpeed(float moveSpeed) {
  _moveSpeed = moveSpeed;
  return this;
}

StaffMoveController* StaffMoveController::SetRotateSpeed(float rotateSpeed) {
  _rotateSpeed = rotateSpeed;
  return this;
}

StaffMoveController* StaffMoveController::SetGravity(float gravity) {
  _gravity = gravity;
  return this;
}

StaffMoveController* StaffMoveController::SetHeight(float height) {
  Controller()->SetHeight(height);
  Controller()->SetCentre({0, height * 0.5f, 0});
  return this;
}

StaffMoveController* StaffMoveController::SetRadius(float radius) {
  Controller()->SetRadius(radius);
  // A radius of 0.5 gives a skin of 0.05; a radius of 1 is limited to 0.08.
  Controller()->skinWidth = std::clamp(radius / 10, kMinSkin, kMaxSkin);
  return this;
}

// To change several settings at once, pass false for autoApply and call ApplyForceSetting after
// the last one.
StaffMoveController* StaffMoveController::ForceSettingPosition(Vec3 position, bool autoApply) {
  Object()->SetPosition(position);
  return autoApply ? ApplyForceSetting() : this;
}

StaffMoveController* StaffMoveController::ForceSettingRotate(Quat rotation, bool autoApply) {
  Object()->SetRotation(rotation);
  return autoApply ? ApplyForceSetting() : this;
}

StaffMoveController* StaffMoveController::ForceSettingAngle(Vec3 eulerAngles, bool autoApply) {
  return ForceSettingRotate(Euler(eulerAngles), autoApply);
}

StaffMoveController* StaffMoveController::ForceSettingScale(Vec3 localScale, bool autoApply) {
  Object()->SetLocalScale(localScale);
  return autoApply ? ApplyForceSetting() : this;
}

StaffMoveController* StaffMoveController::ApplyForceSetting() {
  Physics::PushTransforms();
  return this;
}

void StaffMoveController::Describe(Type<StaffMoveController>& type) {
  type.Fields<&StaffMoveController::_groundCheck, &StaffMoveController::_checkRadius,
              &StaffMoveController::_layerMask, &StaffMoveController::_moveSpeed,
              &StaffMoveController::_rotateSpeed, &StaffMoveController::_gravity,
              &StaffMoveController::Velocity>();
}
DESCRIBED(StaffMoveController);
