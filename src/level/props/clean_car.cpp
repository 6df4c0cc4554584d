/*
 * Drives a car by script in the physics step. The driver figure doubles as the on switch: the
 * player's touch shows it, EngineOff hides it, and OnPhysicsStep does nothing while it is hidden.
 * Drive turns and moves the car while it is steered; otherwise it stands as a kinematic body. Both
 * paths report to SetMoveState, which passes only changes on to the animator.
 */
#include "level/props/clean_car.h"

#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kCheerSeconds = 1.292f;
constexpr float kQuarterTurn = 90, kHalfTurn = 180;

bool DrivesByItself() {
  const Src_PlayerControl* player = PlayManager::instance ? PlayManager::instance->player.Get() : nullptr;
  return player && player->IsPlannerOn();
}

}  // namespace

void CleanCar::Describe(Type<CleanCar>& type) {
  type.Fields<&CleanCar::role_trans, &CleanCar::role_animator, &CleanCar::needBackControl>();
}
DESCRIBED(CleanCar);

void CleanCar::OnStart() {
  Init();
  if (!role_trans) Warn("请指定角色小人的对象到 role_trans");
  rotationSpeed = NewConfig::CommonValue("car1_move_turn");
  moveSpeed = NewConfig::CommonValue("car1_move_speed");
  rotationSpeed_back = NewConfig::CommonValue("car2_move_turn");
  moveSpeed_back = NewConfig::CommonValue("car2_move_speed");
  RoleHide();
}

void CleanCar::Init() {
  initPos = Object()->Position();
  initRot = Object()->Rotation();
  m_rigidbody = Need<engine::RigidBody>();
  moveState = MoveState::Idle;
  if (role_animator) role_animator->SetEnabled(true);
  // SetMoveState would do nothing here, because moveState is Idle already.
  Animate("idle");
}

void CleanCar::RoleShow() {
  if (role_trans) role_trans->SetActive(true);
}

void CleanCar::RoleHide() {
  if (role_trans) role_trans->SetActive(false);
}

void CleanCar::OnTriggerEnter(Collider* other) {
  if (other->Get<Src_PlayerControl>()) RoleShow();
}

// Driving

void CleanCar::OnPhysicsStep() {
  if (isHapping || !role_trans || !role_trans->IsActiveSelf()) return;
  const float ratio = StaffTouchJoystick::CurrentRatio();
  if (ratio > 0 || DrivesByItself()) return Drive(ratio, StaffTouchJoystick::CurrentAngle());
  m_rigidbody->SetKinematic(true);
  isMoving = false;
  SetMoveState(MoveState::Idle);
}

void CleanCar::Drive(float ratio, float angle) {
  SceneObject& car = *Object();
  if (isMoving) {
    // The car moves by SetPosition, so speed gained from physics since the last step would come on
    // top.
    m_rigidbody->SetVelocity(kZero);
    m_rigidbody->SetAngularVelocity(kZero);
  } else {
    isMoving = true;
    // Chosen when the car sets off and kept until it stops. With needBackControl, a car facing 0
    // reverses for a joystick angle of 120.
    isMoveForward =
        !needBackControl || std::abs(engine::DeltaAngle(angle, car.EulerAngles().y)) < kQuarterTurn;
  }
  m_rigidbody->SetKinematic(false);

  // In reverse the tail leads: for a joystick angle of 120 the car turns to 300 and backs towards
  // 120.
  const Quat heading = Euler(0, isMoveForward ? angle : angle + kHalfTurn, 0);
  const float turning = isMoveForward ? rotationSpeed : rotationSpeed_back;
  // Each step covers a share of the remaining angle, a tenth for a turn speed of 5 and steps of
  // 0.02 seconds.
  m_rigidbody->TurnTo(engine::Slerp(car.Rotation(), heading, turning * Time::StepSeconds()));
  const float pace = isMoveForward ? moveSpeed : -moveSpeed_back;
  car.SetPosition(car.Position() + car.Forward() * (pace * Time::StepSeconds() * ratio));
  SetMoveState(isMoveForward ? MoveState::Forward : MoveState::Back,
               NewConfig::CommonValue(isMoveForward ? "car1_move_speed_ani" : "car2_move_speed_ani") * ratio);
}

void CleanCar::SetMoveState(MoveState state, float animationSpeed) {
  // Indexed by MoveState, so the order must match the enum.
  constexpr std::string_view kTriggers[] = {"idle", "move_forward", "move_back"};
  // Drive calls this in each step, and the trigger must not fire again each time. The animation
  // thus keeps the speed it got at the change.
  if (state == moveState) return;
  moveState = state;
  Animate(kTriggers[static_cast<int>(state)], animationSpeed);
}

void CleanCar::Animate(std::string_view trigger, float speed) const {
  if (!role_animator) return;
  role_animator->SetSpeed(speed);
  role_animator->SetTrigger(trigger);
}

// Stopping

void CleanCar::EngineOff() {
  RoleHide();
  m_rigidbody->SetKinematic(true);  // or it would roll off its parking place
  isMoving = false;
  Object()->SetPosition(initPos);
  Object()->SetRotation(initRot);
  SetMoveState(MoveState::Idle);
}

float CleanCar::SoHappy() {
  isHapping = true;
  // Must agree with the idle animation that HappyEnd starts. Were it still Forward, driving on
  // would count as no change and fire no trigger.
  moveState = MoveState::Idle;
  Animate("happy");
  Delay(this, kCheerSeconds, [this] { HappyEnd(); });
  return kCheerSeconds;
}

void CleanCar::HappyEnd() {
  isHapping = false;
  Animate("idle");
}

void GetTrashBagTrigger::OnTriggerEnter(Collider* other) {
  if (auto* car = other->Get<CleanCar>()) car->EngineOff();
}
DESCRIBED(GetTrashBagTrigger);
