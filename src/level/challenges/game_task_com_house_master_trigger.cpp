/*
 * Runs the meeting of the player and the owner with two routines side by side. One steers the
 * player to the owner and then launches the challenge; the other waits until the player is near,
 * then shows the bubble while FaceToPlayer turns, waves and turns back. GoHome returns the owner
 * to the starting place, and IsPlayerNear stays false during that walk, so both routines treat the
 * player as absent.
 */
#include "level/challenges/game_task_com_house_master_trigger.h"

#include "characters/staff_ai_base.h"
#include "engine/animation/animator.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/game_task_handler.h"
#include "level/challenges/staff_task_content.h"
#include "level/dinosaur_park/spec_level_behaviour.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/stage/greeting.h"

using engine::Tween;

namespace {

constexpr float kTriggerDistance = 1;
constexpr float kSecondsBeforeWalk = 0.5f;
constexpr float kLongestWalkSeconds = 10;  // after this, the level starts even if the owner is out of reach
constexpr float kTurnSeconds = 1;
constexpr float kHomeSpeed = 3;
constexpr float kIdleFadeSeconds = 0.15f;
constexpr float kReadingSeconds = 1.8f;  // the speech bubble stays open at least this long

// The clip of the owner's wave. The fractions say how much of it must have played before the owner may wave
// again, and before the wave counts as over.
constexpr std::string_view kWave = "animat_HandWave";
constexpr float kMayWaveAgain = 0.7f;
constexpr float kWaveIsOver = 0.9f;

Src_PlayerControl& Player() { return *PlayManager::instance->player; }

}  // namespace

void GameTaskCom_HouseMasterTrigger::OnStart() {
  _animator = GetInChildren<engine::Animator>();
  Object()->SetRotation(LookRotation(-kForward));
  // Stored before the greeting begins, as GoHome returns to this place.
  home_ = Object()->Position();
  StartRoutine(CheckCloseToPlayer());
  StartRoutine(CheckGetControllToPlayer());
  Add<Greeting>()->Begin();
}

bool GameTaskCom_HouseMasterTrigger::IsPlayerNear() const {
  return !wayHome_.IsRunning() &&
         Distance(Player().Object()->Position(), Object()->Position()) <= kTriggerDistance;
}

void GameTaskCom_HouseMasterTrigger::GoHome() {
  // The turning routine sets the rotation every frame and would work against the tween below.
  _coro_factToPlayer.Stop();
  _animator->CrossFade("animat_idle", kIdleFadeSeconds);
  const Vec3 offset = home_ - Object()->Position();
  Tween::Rotate(Object(), engine::ToEuler(LookRotation(Flat(offset))), kIdleFadeSeconds);
  // Duration is distance over speed: 6 units take 2 seconds.
  wayHome_ = Tween::Move(Object(), home_, Length(offset) / kHomeSpeed).SetEase(engine::Ease::Linear);
  wayHome_.OnComplete([this] { _coro_factToPlayer = StartRoutine(TurnTo(/*toPlayer=*/false)); });
}

Routine GameTaskCom_HouseMasterTrigger::CheckGetControllToPlayer() {
  const Ref<StaffAIBase> planner = Player().AIController;
  planner->SetOpenAI(true);
  co_await Seconds(kSecondsBeforeWalk);
  const Vec3 goal = Need<Greeting>()->HerosPlace();
  for (float walked = 0; !IsPlayerNear() && walked < kLongestWalkSeconds;) {
    planner->GoToTargetPosition(goal);
    co_await NextFrame();
    // Time in which the player is out of control doesn't count toward the limit.
    if (!Player().isOutControll()) walked += Time::FrameSeconds();
  }
  // With the player's own position as the goal the walk ends, also when the time ran out.
  planner->GoToTargetPosition(Player().Object()->Position());
  Ref(LaunchComs::GetCom<GameTaskHandler>())->LaucnTask();
  Player().metRoomMaster = true;
  SpecLevelBehaviour::CheckSpecLevelStart();
}

Routine GameTaskCom_HouseMasterTrigger::CheckCloseToPlayer() {
  for (;;) {
    co_await NextFrame();
    co_await Until([this] { return IsPlayerNear(); });
    // An earlier turn may still be running if the player comes back quickly.
    _coro_factToPlayer.Stop();
    _coro_factToPlayer = StartRoutine(FaceToPlayer());
    StaffTaskContent::ShowTaskContent(Object(), GameTaskHandler::data().roomMasterDialogueContent);

    const float isRead = Time::Game() + kReadingSeconds;
    // Both conditions count: a player who only passes by still leaves the bubble open for 1.8
    // seconds, and one who stays keeps it open longer.
    co_await Until([this, isRead] { return !IsPlayerNear() && Time::Game() >= isRead; });
    StaffTaskContent::HideTaskContent(Object());
  }
}

Routine GameTaskCom_HouseMasterTrigger::FaceToPlayer() {
  if (!_animator->IsInState(kWave) || _animator->StateTime() > kMayWaveAgain) _animator->SetTrigger("wave");
  co_await TurnTo(/*toPlayer=*/true);
  // The turn above takes a second, which gives the animator time to enter the wave. Before that,
  // this wait would end at once.
  co_await Until([this] { return !_animator->IsInState(kWave) || _animator->StateTime() >= kWaveIsOver; });
  _animator->CrossFade("animat_idle", kIdleFadeSeconds);
  co_await TurnTo(/*toPlayer=*/false);
}

Routine GameTaskCom_HouseMasterTrigger::TurnTo(bool toPlayer) {
  for (float left = kTurnSeconds; left > 0;) {
    left -= Time::FrameSeconds();
    const Quat facing =
        LookRotation(toPlayer ? Flat(Player().Object()->Position() - Object()->Position()) : -kForward);
    // Turns from the current rotation by a growing share of what is left: at 0.25 seconds per
    // frame, 90 degrees shrink to 67.5, 33.75, about 8.4 and 0.
    Object()->SetRotation(engine::Slerp(Object()->Rotation(), facing, 1 - left / kTurnSeconds));
    co_await NextFrame();
  }
}

void GameTaskCom_HouseMasterTrigger::OnDisable() {
  StopAllRoutines();
  // The stopped routine can no longer hide the bubble.
  if (auto* bubble = GetInChildren<Vela::Staff::StaffView_TaskText>()) Destroy(bubble->Object());
}
