#include "level/roles/ik_animator_controller.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_base_role_control.h"
#include "level/work/base_step_class.h"
#include "state/game_config.h"

namespace {

constexpr std::string_view kCheerClip = "欢呼_完成游戏";
constexpr IKAnimatorController::Speeds kAutoTestSpeeds{.move = 10, .rotate = 720, .ani = 2};
constexpr float kCarryHoldSeconds = 0.1f;
constexpr float kNextBoxSeconds = 0.35f;      // keeps the working pose until the next carried box is handled
constexpr float kBetweenGoalsSeconds = 0.2f;  // if a planned walk pauses for less, its animation goes on
constexpr float kNewGripSeconds = 0.05f;      // a shorter release of the stick doesn't stop the player
constexpr float kShortestLook = 0.6f;         // seconds; the working pose changes no more often than this

void FireOnce(engine::Animator* animator, std::string_view trigger, std::string& last) {
  if (trigger == last) return;
  Tools::PlayTriggerAni(animator, trigger);
  last = trigger;
}

}  // namespace

IKAnimatorController::IKAnimatorController() {
  constexpr size_t kLongestTrigger = 48;  // in characters; reserved, so that PlayAni never allocates
  lastAniName.reserve(kLongestTrigger);
}

void IKAnimatorController::OnStart() { successAnimTime = Tools::GetAnimatorLength(ani, kCheerClip); }

// Ends running and working when the role is knocked down. Otherwise the animation would go on while it is on
// the ground, and after it gets up.
void IKAnimatorController::OnDisable() {
  EndWork();
  sinceWalk_ = INFINITY;
}

void IKAnimatorController::PlayAni(std::string_view name) { FireOnce(ani, name, lastAniName); }
void IKAnimatorController::PlayOut(std::string_view clip) {
  PlayAni(clip);
  playsOut_ = Tools::GetAnimatorLength(ani, clip);
}
void IKAnimatorController::PlayAniToCart(std::string_view name) {
  FireOnce(ani_ToCart, name, lastAniToCartName);
}

void IKAnimatorController::Rest() {
  lastAniName.clear();
  lastAniToCartName.clear();
}

void IKAnimatorController::InitBaseTrigger(std::string_view idle, std::string_view move) {
  base_idle = idle;
  base_move = move;
}

void IKAnimatorController::InitCarrying() {
  InitBaseTrigger("idle_base", "walk_base");
  InitWorkTrigger("idle_work_moving", "walk_work_moving");
  InitWorkTime(kCarryHoldSeconds);
  workLingers_ = kNextBoxSeconds;
  HasTool = false;
}

void IKAnimatorController::InitWorkTrigger(std::string_view idle, std::string_view move, std::string_view) {
  work_idle = idle;
  work_move = move;
}

void IKAnimatorController::InitWorkTime(std::string_view moveClip, std::string_view) {
  workMoveAnimTime = Tools::GetAnimatorLength(ani, moveClip);
}

void IKAnimatorController::InitBaseSpeed(float move, float rotate, float animation) {
  baseSpeeds = {move, rotate, animation};
  ApplyIfIn(PlayerState::empty_handed);
}

void IKAnimatorController::InitHandedSpeed(float move, float rotate, float animation) {
  handedSpeeds = {move, rotate, animation};
  ApplyIfIn(PlayerState::hand_with_tool);
}

void IKAnimatorController::InitWorkSpeed(float move, float rotate, float animation) {
  workSpeeds = {move, rotate, animation};
  ApplyIfIn(PlayerState::work_with_tool);
}

void IKAnimatorController::ApplyIfIn(PlayerState state) {
  if (playerState == state) SetPlayerSpeed();
}

void IKAnimatorController::SetPlayerSpeed() {
  if (GameConfig::instance->buildType == EBuildType::AutoTest) return Apply(kAutoTestSpeeds);
  Apply(playerState == PlayerState::work_with_tool   ? workSpeeds
        : playerState == PlayerState::hand_with_tool ? handedSpeeds
                                                     : baseSpeeds);
}

void IKAnimatorController::SetMoveSpeedByVideo(float normal, float work) {
  const bool atWork = playerState == PlayerState::work_with_tool;
  Speeds speeds = atWork ? workSpeeds : baseSpeeds;
  speeds.move = atWork ? work : normal;
  Apply(speeds);
}

void IKAnimatorController::Apply(Speeds speeds) {
  player->SetRotateSpeed(speeds.rotate);
  player->SetMoveSpeed(speeds.move);
  player->SetAniSpeed(speeds.ani);
}

void IKAnimatorController::EnterWorkState() {
  isWorking = true;
  time = workMoveAnimTime;
}

void IKAnimatorController::EndWork() {
  isWorking = false;
  look_.SwitchOff();
}

void IKAnimatorController::SelfUpdate() {
  // The animation must still be updated while the day is being finished, or a player who was walking would go
  // on walking on the spot. Only a player who has been knocked down keeps lying there; this component is
  // disabled meanwhile.
  const bool isFinishing = IsEnabled() && PlayManager::instance->Phase() == DayPhase::Finishing;
  if (GameManager::playerCanTouch() || isFinishing || !player->IsLevelPlayer()) Drive();
}

void IKAnimatorController::Drive() {
  const BaseStepClass* step = PlayManager::instance->currentStepClass;
  if (step && step->isSuccess) return;

  const bool moving = SetPace();
  playsOut_ = moving ? 0 : playsOut_ - Time::FrameSeconds();
  if (playsOut_ <= 0) PlayState(moving);

  const PlayerState state = isWorking ? PlayerState::work_with_tool
                            : HasTool ? PlayerState::hand_with_tool
                                      : PlayerState::empty_handed;
  if (state != playerState) {
    playerState = state;
    SetPlayerSpeed();
  }

  if (!ani_ToCart) return;
  ani_ToCart->SetSpeed(ani->Speed());
  PlayAniToCart(moving ? "move_toolsCart" : "idle_toolsCart");
}

bool IKAnimatorController::SetPace() {
  float ratio = 0;
  if (player->IsPlannerOn()) {
    sinceWalk_ = player->AIController->IsMoving() ? 0 : sinceWalk_ + Time::FrameSeconds();
    ratio = !player->AIController->IsStopMove() && sinceWalk_ < kBetweenGoalsSeconds ? 1 : 0;
  } else if (player->IsLevelPlayer()) {
    const float push = StaffTouchJoystick::CurrentRatio();
    sinceWalk_ = push > 0 ? 0 : sinceWalk_ + Time::FrameSeconds();
    if (push > 0) push_ = push;
    ratio = sinceWalk_ < kNewGripSeconds ? push_ : 0;
  }
  const bool moving = ratio > 0 && !player->IsFrozen();  // or the role would walk on the spot during a pause
  const bool swingsHammer = isWorking && Src_BaseRoleControl::GetCurrentTools() == EToolsType::锤子;
  ani->SetSpeed(moving && !swingsHammer ? ratio * player->aniSpeed : 1);
  return moving;
}

void IKAnimatorController::PlayState(bool moving) {
  RefreshLook();
  const std::string_view trigger =
      LooksAtWork() ? (moving ? work_move : work_idle) : (moving ? base_move : base_idle);
  if (isWorking) {
    PlayWork(trigger);
  } else {
    PlayAni(trigger);
  }
}

// Keeps the working pose and the motor on for a moment after the work. The speeds change at once, because
// they depend on `isWorking` itself.
void IKAnimatorController::RefreshLook() {
  if (player->IsFrozen()) {
    look_.SwitchOff();
  } else {
    look_.Update(isWorking, std::min(2 * workLingers_, kShortestLook), workLingers_);
  }
}

void IKAnimatorController::PlayWork(std::string_view trigger) {
  PlayAni(trigger);
  time -= Time::FrameSeconds();
  if (time <= 0) isWorking = false;
}

void PlayerMoveAndAnimatorController::InitWorkTrigger(std::string_view idle, std::string_view move,
                                                      std::string_view prepare) {
  IKAnimatorController::InitWorkTrigger(idle, move);
  work_prepare = prepare;
}

void PlayerMoveAndAnimatorController::InitWorkTime(std::string_view moveClip, std::string_view prepareClip) {
  IKAnimatorController::InitWorkTime(moveClip, prepareClip);
  if (!prepareClip.empty()) workPrepareAnimTime = Tools::GetAnimatorLength(ani, prepareClip) / 2;
}

void PlayerMoveAndAnimatorController::EnterPrepareState() {
  isPreparing = true;
  time = workPrepareAnimTime;
}

void PlayerMoveAndAnimatorController::PlayState(bool moving) {
  if (isPreparing) {
    PlayAni(work_prepare);
    time -= Time::FrameSeconds();
    if (time > 0) return;
    isPreparing = false;
    isWorking = true;
  } else if (isWorking && moving && player->OutWall()) {
    PlayWork("work_near");
  } else {
    IKAnimatorController::PlayState(moving);
  }
}
