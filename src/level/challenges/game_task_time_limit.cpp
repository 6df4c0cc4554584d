/*
 * Runs a countdown in which the work has to reach a given share of progress. The clock starts when
 * the player begins work and stands still during a pause. CheckSuccessOrFail in the base class
 * calls isSuccess each frame, which sets _isSuccess and so ends CountDown. If the time runs out
 * first, CountDown sets _isFail, and the same loop ends the challenge as lost.
 */
#include "level/challenges/game_task_time_limit.h"

#include <cstdio>

#include "engine/interface/text.h"
#include "framework/tessel/launch_coms.h"
#include "level/challenges/open_params_game_task.h"
#include "level/pause_game.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kSecondsPerMinute = 60;

int Minutes() { return NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).task_time; }

// Replaces the first occurrence of `mark`; a text without it comes back unchanged.
std::string Replaced(std::string text, std::string_view mark, std::string_view with) {
  const size_t at = text.find(mark);
  return at == text.npos ? text : text.replace(at, mark.size(), with);
}

// Rounds to six digits, so that a share of 80 * 0.01f gives "80".
std::string PercentText(float share) {
  char text[16];
  std::snprintf(text, sizeof text, "%g", share * 100);
  return text;
}

}  // namespace

void GameTaskLaunchCom_TimeLimit::InitTaskData() {
  // Only the limit goes through SetContentRed. Colouring the whole text first would turn the
  // braces of "{time}" into tags, and the mark would not be found.
  const std::string limit = GameTaskTools::SetContentRed(Concat("{", Minutes(), " 分钟}"));
  LaunchComs::GetCom<GameTaskHandler>()->SetRoomMasterDialogueContent(
      Replaced(GameTaskTools::StepRow().task_time_desc, "{time}", limit));
}

void GameTaskLaunchCom_TimeLimit::AddView() { Add<GameTaskViewCom_TimeLimit>(); }
void GameTaskLaunchCom_TimeLimit::ViewLogicBegin() {
  Object()->Need<GameTaskViewCom_TimeLimit>()->ViewLogicBegin();
}

void GameTaskViewCom_TimeLimit::OnStart() {
  Init(Constants_GameTaskType::限时);
  limitSec = Minutes() * kSecondsPerMinute;
  target_ = GameTaskHandler::data().percent;
  view->txt_tasking->SetText(
      Replaced(op_gameTask->timeLimitPopUpWindowText, "XPercent", PercentText(target_)));
  // Must follow Init, which hides the clock.
  ShowClock(true);
  ShowTime(limitSec);
  StartRoutine(CountDown());
}

std::string GameTaskViewCom_TimeLimit::ConvertTime(int seconds) {
  char text[16];
  std::snprintf(text, sizeof text, "%02d:%02d", seconds / kSecondsPerMinute, seconds % kSecondsPerMinute);
  return text;
}

void GameTaskViewCom_TimeLimit::ShowTime(int seconds) {
  // CountDown calls this every frame, but the texts change once a second. The initial -1 lets the
  // first call through.
  if (seconds == shownSeconds_) return;
  shownSeconds_ = seconds;
  view->txt_timeCountDown_big->SetText(ConvertTime(seconds));
  view->txt_timeCountDown_small->SetText(ConvertTime(seconds));
}

Routine GameTaskViewCom_TimeLimit::CountDown() {
  co_await Until([] { return PlayManager::instance->player->beginWork; });
  for (float left = static_cast<float>(limitSec); left > 0;) {
    co_await NextFrame();
    if (_isSuccess) co_return;
    if (PauseGame::IsPaused()) continue;
    left -= Time::FrameSeconds();
    CheckFaceIcon(left);
    // Rounded up: 0.2 seconds left still shows 00:01, and 00:00 appears when the time is up.
    ShowTime(ToInt(std::ceil(left)));
  }
  // The handler needs no call to Fail, since this challenge isn't marked as won until it succeeds.
  _isFail = true;
}

void GameTaskViewCom_TimeLimit::CheckFaceIcon(float secondsLeft) {
  using enum View_GameTaskPopup::Face;
  const bool isCalm = secondsLeft >= static_cast<float>(op_gameTask->timeLimitSmallPopUpWindowYellowFaceSec);
  ChangeFlowerFace(isCalm ? Calm : secondsLeft > 0 ? Worried : Failed);
}

// Compares whole percents, as the finish button does, so that pressing it in time always wins.
bool GameTaskViewCom_TimeLimit::isSuccess() {
  const BaseStepClass* step = PlayManager::instance->currentStepClass;
  // A progress of 0.796 counts as 79 percent. Without a current step, the target isn't reached.
  _isSuccess = step && FloorToInt(step->progress * 100) >= FloorToInt(target_ * 100);
  return _isSuccess;
}

void GameTaskViewCom_TimeLimit::AfterResultHandle() {
  view->txt_timeCountDown_big->Object()->SetActive(false);
  view->txt_timeCountDown_small->Object()->Parent()->SetActive(false);
  GameTaskBaseViewCom::AfterResultHandle();
}
