/*
 * Turns the states of people and dogs into animator triggers and playback speeds. Init picks the
 * controller that fits `_sex`; ChangeState and ChangePetState then set the speed and pass a
 * trigger name to PlayAni. PlayAni remembers the last name in `lastAniName` and skips a repeat, so
 * callers may ask for the same state in each frame. Whatever restarts the animator must clear that
 * name, as InitAnimator and OnEnable do.
 */
#include "staff/people/staff_animator_controller.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"

namespace {

using engine::Animator;

constexpr std::string_view IdleName = "idle", MoveName = "move", HugName = "hug", WaveName = "wave",
                           ThinkingName = "idle_think";
constexpr std::string_view petMoveName = "walk", petIdleName = "idle", petSleepName = "idle1",
                           petLookAroundName = "idle2", petChaseTailName = "idle3",
                           petFootTickleName = "idle4", petBowName = "bow";

std::string_view ControllerName(ESex sex) {
  if (sex == ESex::男) return "打工人_meta通用_男";
  if (sex == ESex::女) return "打工人_meta通用_女";
  // An empty name makes InitAnimator leave the animator's controller as it is.
  return sex == ESex::宠物_狗 ? "宠物狗" : "";
}

}  // namespace

DESCRIBED(StaffAnimatorController);

void StaffAnimatorController::OnWake() {
  if (!_ani) _ani = GetInChildren<Animator>();
}

Animator* StaffAnimatorController::animator() const { return _ani; }

StaffAnimatorController* StaffAnimatorController::Init(ESex sex) {
  _sex = sex;
  InitAnimator();
  InitTriggerName(sex);
  baseAnimateRatio = Msg_GreenholdToStaff::GetRoleAnimateRatio();
  return this;
}

StaffAnimatorController* StaffAnimatorController::InitPetAninController() { return Init(ESex::宠物_狗); }

void StaffAnimatorController::InitAnimator() {
  // Searches again each time, because the model with the animator may have been replaced. The old
  // one is kept for the comparison below.
  const Ref<Animator> before = std::exchange(_ani, GetInChildren<Animator>());
  const std::string_view name = ControllerName(_sex);
  if (!_ani || name.empty()) return;
  const auto controller =
      Res::getRes<engine::AnimatorController>(Concat("Assets/Arts/Animator/", name, ".controller"));
  // Both tests are needed: a new model may bring the same controller, yet its animator hasn't been
  // given a trigger.
  if (_ani == before && _ani->Controller() == controller) return;  // a restart would interrupt the pose
  _ani->SetController(controller);
  lastAniName.clear();  // the animator has restarted, so PlayAni must set the trigger again
}

void StaffAnimatorController::InitTriggerName(ESex sex) { TalkName = "talk"; }

StaffAnimatorController* StaffAnimatorController::SetAniSpeed(float speed) {
  aniMoveSpeed = speed;
  return this;
}

void StaffAnimatorController::ChangeState(ERoleAniStatus state, float touchRatio) {
  if (_sex == ESex::宠物_狗) {
    // A dog knows only walking and standing here, so a request for Talk or Hug makes it stand.
    // `touchRatio` and `_aniState` play no part for it.
    return ChangePetState(state == ERoleAniStatus::Move ? EPetAniStatus::Walk : EPetAniStatus::Idle);
  }
  _aniState = state;
  // The factors multiply: a ratio of 0.5, a speed of 3 and a touch ratio of 1 give 1.5. This is
  // set even when the state repeats, so a new speed takes effect without a new trigger.
  if (_ani) _ani->SetSpeed(baseAnimateRatio * aniMoveSpeed * touchRatio);
  PlayAni(TriggerOf(state));
}

void StaffAnimatorController::ChangePetState(EPetAniStatus state) {
  if (!_ani) InitAnimator();
  // Only the walk follows the dog's speed; its other animations run at their normal pace.
  if (_ani) _ani->SetSpeed(state == EPetAniStatus::Walk ? aniMoveSpeed : 1);
  PlayAni(TriggerOf(state));
}

void StaffAnimatorController::PlayAni(std::string_view name) {
  // Setting the trigger again would restart the animation in each frame.
  if (name == lastAniName) return;
  Tools::PlayTriggerAni(_ani, name);
  lastAniName = name;
}

// Gives 0 if there is no animator.
float StaffAnimatorController::GetCurrentAnimatorStateInfo() const { return _ani ? _ani->StateLength() : 0; }

std::string_view StaffAnimatorController::TriggerOf(ERoleAniStatus state) const {
  switch (state) {
    using enum ERoleAniStatus;
    case Move:
      return MoveName;
    case Talk:
      return TalkName;
    case Thinking:
      return ThinkingName;
    case Hug:
      return HugName;
    case Wave:
      return WaveName;
    case Spread:
      return "work_spread";
    case WaterPlant:
      return "waterPlant";
    // Covers Idle, and would cover a state added without a case of its own.
    default:
      return IdleName;
  }
}

std::string_view StaffAnimatorController::TriggerOf(EPetAniStatus state) const {
  switch (state) {
    using enum EPetAniStatus;
    case Walk:
      return petMoveName;
    case Idle1_Sleep:
      return petSleepName;
    case Idle2_Look_Around:
      return petLookAroundName;
    case Idle3_Chase_Tail:
      return petChaseTailName;
    case Idle4_Foot_Tickle:
      return petFootTickleName;
    case Bow:
      return petBowName;
    default:
      return petIdleName;
  }
}
