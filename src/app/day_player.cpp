/*
 * Plays whole days by tapping controls within a finger's reach, and reports each day once it is
 * back at home. Until it has ended, every frame adds to the waiting time, and at each glance the
 * interruptions come first: an advert, a story, the career, the task book, pop-ups and the map.
 * Only when none of them is busy does the current stage act, and Enter moves on to the next one.
 * The day's record fills up on the way: at the start of work, during it and after the return.
 */
#include "app/day_player.h"

#include "app/career_player.h"
#include "app/map_player.h"
#include "app/stick_player.h"
#include "app/story_player.h"
#include "app/watcher.h"
#include "characters/staff_ai_base.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/interface/pointer.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/ui.h"
#include "level/companions/com_ai.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/views/view_completed_ui.h"
#include "level/work/base_step_class.h"
#include "staff/stories/staff_story_manager.h"
#include "staff/tasks/staff_view_achieve_task.h"
#include "staff/views/staff_view_main_ui.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/save/staff_task_data.h"

namespace {

constexpr float kGlanceSeconds = 0.3f;  // about a person's reaction
// Must stay above kSecondsToBegin, or the player would give up before it takes the stick itself.
constexpr float kPatienceSeconds = 60;
constexpr float kSecondsToBegin = 15;  // for a step that steers him itself, with the greeting
constexpr int kMostRewardTaps = 3;     // then the advert won't come, or the coupons are used up

constexpr int kFramesToSecondTap = 9;

constexpr std::string_view kPlay = "btnPlay";
constexpr std::string_view kFinish = "btn_quickFinish";
constexpr std::string_view kReward = "View_CompletedUI/reward";
constexpr std::string_view kNoThanks = "View_CompletedUI/no_thanks";
// The way out of each view that opens unasked.
constexpr std::string_view kPopUps[] = {"View_SkillBuffUnlock/collect", "SkillBuffPopup/close",
                                        "View_GameTaskChallengeFail/continue"};

// By stage.
constexpr std::string_view kAwaited[] = {"the Play button to lead into a level",
                                         "the work to go on, or the finish button", "the result view",
                                         "the reward to be given", "the Play button at home"};

// A hasty finger comes down a second time, on whatever is there by then.
struct SecondTap {
  Vec2 point{};
  int framesLeft = 0;
};
PerRun<SecondTap> secondTap;

// The point is kept for TapAgain, and a new tap replaces a repeat that is still due. False means
// that the tap didn't reach the control, which callers use to try another one.
bool Tap(SceneObject* control) {
  const std::optional<Vec2> point = engine::TapPointOf(control);
  if (!point) return false;
  StickPlayer::LetGo();
  Watcher::NoteTap(control);
  secondTap = SecondTap{*point, kFramesToSecondTap};
  return engine::FeedTap(control);
}
bool Tap(std::string_view name) { return Tap(engine::FindControl(name)); }

// Such as the window that a story's last tap has opened.
void CloseWindowAtHome() {
  // At most one of these taps lands, because the chain stops at the first success. Inside a level
  // nothing is tapped.
  if (!PlayManager::instance && !Tap(StoryPlayer::NextTap()) && !Tap("btn_close")) Tap("close");
}

bool AdvertShows() { return engine::DebugGui::Covers(engine::Screen::Size() / 2.f); }

const BaseStepClass* CurrentStep() {
  return PlayManager::instance ? PlayManager::instance->currentStepClass.Get() : nullptr;
}

// Rounds down, so 0.999 gives 99, and 100 appears only when the progress is complete.
int PercentOf(const BaseStepClass& step) { return FloorToInt(step.progress * 100); }

}  // namespace

std::string PlayedDay::Line() const {
  // Rounds once, to whole tenths, and then splits them: 83.46 s become 835 tenths, printed as
  // 83.5.
  const int tenths = RoundToInt(seconds * 10);
  return Concat("day ", day, " ", step, " finished at ", percent, " % after ", tenths / 10, ".", tenths % 10,
                " s, gold ", goldBefore, " -> ", goldAfter);
}

DayPlayer* DayPlayer::Begin(int days, std::optional<Person> person) {
  SceneObject* object = SceneObject::Create("DayPlayer");
  object->KeepAcrossScenes();
  DayPlayer* player = object->Add<DayPlayer>();
  player->stories = object->Add<StoryPlayer>();
  player->daysLeft_ = days;
  player->person_ = person;
  // Comes after person_ is set, since Enter reads it to decide whether the character works by
  // itself.
  player->Enter(Stage::GoToWork);
  return player;
}

bool DayPlayer::ClosePopUp() {
  // Stops at the first way out that takes the tap, so one call closes one view at most.
  return std::ranges::any_of(kPopUps, [](std::string_view way) { return Tap(way); });
}

// Who leaves windows open plays on beside them for as long as he can.
bool DayPlayer::MindsWindow() {
  const bool isOpen = std::ranges::any_of(kPopUps, engine::FindControl);
  // Counts in glances, so it must run once per glance. With leavesOpen at 1, the sum goes 0.3,
  // 0.6, 0.9, 1.2, and the window is minded at the fourth glance. Glances taken up by an earlier
  // interruption neither add to the sum nor reset it.
  windowSeconds_ = isOpen ? windowSeconds_ + kGlanceSeconds : 0;
  return isOpen && (!person_ || windowSeconds_ > person_->leavesOpen);
}

void DayPlayer::TapAgain() {
  // Runs before the glance in a frame, so a tap is repeated in the ninth frame after it. The touch
  // goes to the bare point, without a look at what is there now.
  if (!person_ || !person_->tapsTwice || secondTap->framesLeft == 0 || --secondTap->framesLeft > 0) return;
  for (const auto phase : {engine::TouchPhase::Down, engine::TouchPhase::Up})
    engine::Input::FeedTouch({.phase = phase, .position = secondTap->point});
}

void DayPlayer::OnFrame() {
  if (HasEnded()) return;
  TapAgain();
  // Unscaled time keeps the patience running even if the game slows or stops its own clock.
  // Adverts and stories use it up too; a new stage, a new best progress or a career deed starts it
  // afresh.
  waited_ += Time::UnscaledFrame();
  if (waited_ > kPatienceSeconds) return GiveUp();
  untilGlance_ -= Time::UnscaledFrame();
  if (untilGlance_ > 0) return;
  untilGlance_ = kGlanceSeconds;
  // The order matters: the first one that is busy ends the glance, and those after it aren't even
  // asked.
  if (AdvertShows() || FollowStory() || FollowCareer() || LeaveTaskBook() ||
      (MindsWindow() && ClosePopUp()) || MapPlayer::Attend())
    return;

  // A stage ends when its tap has had its effect, so one that went amiss is simply made again.
  if (stage_ == Stage::GoToWork) return GoToWork();
  if (stage_ == Stage::Work) return Work();
  if (stage_ == Stage::Cheer) return Cheer();
  if (stage_ == Stage::TakeReward) return TakeReward();
  GoHome();
}

// Whether to tap Play is left to the stages, also under a story's finger.
bool DayPlayer::FollowStory() {
  if (!StoryPlayer::WantsAttention()) return false;
  if (!Tap(StoryPlayer::NextTap())) ClosePopUp();
  return true;
}

bool DayPlayer::FollowCareer() {
  if (!career || StaffStoryManager::IsPlaying() || (stage_ != Stage::GoToWork && stage_ != Stage::GoHome))
    return false;
  // Compares the count of the last glance with the current one. Progress in the career counts as
  // progress here, so a long visit at home doesn't end in giving up.
  if (std::exchange(careerDeeds_, career->Deeds()) != career->Deeds()) waited_ = 0;
  return career->ActAtHome();
}

// It opens by itself when a task is complete. The first reward can't be refused: a finger insists.
bool DayPlayer::LeaveTaskBook() {
  const Ref<StaffView_AchieveTask> book = StaffView_MainUI::View_TaskAchievePop;
  if (!book || !book->Object()->IsActive()) return false;
  if (!book->IsFirstReward() && !Tap(StoryPlayer::NextTap())) Tap(book->close_Button);
  return true;
}

void DayPlayer::GoToWork() {
  if (!PlayManager::instance || !GameManager::gameStart()) {
    if (!Tap(kPlay)) CloseWindowAtHome();
    return;
  }
  // Taken once the level has started and before any work, so that goldBefore excludes what this
  // day earns.
  today_ = {.day = GameData::CurrLevel(),
            .step = PlayManager::instance->currentStepType,
            .goldBefore = GameData::CurrGold()};
  levelStart_ = Time::ExactGame();
  bestProgress_ = 0;
  rewardTaps_ = 0;
  Enter(Stage::Work);
}

void DayPlayer::Work() {
  const BaseStepClass* step = CurrentStep();
  if (!step) return;
  // The finish tap below shows its effect here, at a later glance. Until then the tap is repeated.
  if (step->isQuickFinish || step->isSuccess) {
    today_.percent = PercentOf(*step);
    return Enter(Stage::Cheer);
  }
  // Only a new best resets the wait. Progress that drops and climbs back to the same value doesn't
  // count.
  if (step->progress > bestProgress_) {
    bestProgress_ = step->progress;
    waited_ = 0;
  }
  // Refreshed at each glance until the step is finished, so the last value stands as the day's
  // time.
  today_.seconds = static_cast<float>(Time::ExactGame() - levelStart_);
  person_ ? Steer() : SteerIfNobodyDoes();
  if (!Tap(kFinish) && career) career->ActAtWork();
}

void DayPlayer::Steer() {
  // One StickPlayer per level is enough, and it has to wait until the character has met the room
  // master.
  if (stick_ || !PlayManager::instance->player->metRoomMaster) return;
  stick_ = PlayManager::instance->player->Add<StickPlayer>();
  stick_->person = *person_;
}

void DayPlayer::SteerIfNobodyDoes() {
  Src_PlayerControl& worker = *PlayManager::instance->player;
  // Takes over only if work has begun, no Com_AI is present and 15 seconds have brought no
  // progress at all.
  if (stick_ || !worker.beginWork || worker.Get<Com_AI>() || bestProgress_ > 0 || waited_ < kSecondsToBegin)
    return;
  // Both automatic controls go off before the stick is added, or they would compete with it. Enter
  // restores s_isPlayAuto for the next day.
  GameTest::s_isPlayAuto = false;
  worker.AIController->SetOpenAI(false);
  stick_ = worker.Add<StickPlayer>();
}

void DayPlayer::Cheer() {
  if (UI::getView<View_CompletedUI>()) Enter(Stage::TakeReward);
}

void DayPlayer::TakeReward() {
  const View_CompletedUI* result = UI::getView<View_CompletedUI>();
  if (!result || !result->button_RootTs->IsActive()) return Enter(Stage::GoHome);
  // With advertEvery at 3, days 3 and 6 take the reward while 4 and 5 decline it, unless it is
  // free. advertEvery must not be 0.
  if (career && !result->bool_FreeGet && today_.day % advertEvery != 0) {
    Tap(kNoThanks);
    return;
  }
  // Only taps that land are counted. If the refusal can't be reached either, the reward is tapped
  // again.
  if (rewardTaps_ >= kMostRewardTaps && Tap(kNoThanks)) return;
  if (Tap(kReward)) ++rewardTaps_;
}

void DayPlayer::GoHome() {
  if (PlayManager::instance || !engine::FindControl(kPlay)) return CloseWindowAtHome();
  today_.goldAfter = GameData::CurrGold();
  // Called before Enter, while today_ still holds the finished day.
  if (onDay) onDay(today_);
  // With two days, the first return leaves 1 and leads back to work; the second leaves 0 and ends
  // the run.
  Enter(--daysLeft_ > 0 ? Stage::GoToWork : Stage::Done);
}

void DayPlayer::Enter(Stage next) {
  // Set first, so that onEnd already finds HasEnded true.
  stage_ = next;
  waited_ = 0;
  if (next == Stage::GoToWork) GameTest::s_isPlayAuto = !person_;
  if (HasEnded() && onEnd) onEnd();
}

void DayPlayer::GiveUp() {
  std::string where = engine::ActiveSceneName();
  // While still going to work, today_ isn't filled for the coming day, so it is left out.
  if (stage_ != Stage::GoToWork) where += Concat(" on day ", today_.day, " ", today_.step);
  if (const BaseStepClass* step = CurrentStep(); step && step->player)
    where += Concat(" at ", PercentOf(*step), " %, the worker at ", step->player->Object()->Position());
  // The stage picks the text, so this must happen before Enter: kAwaited has no entry for Stuck.
  Error("Stuck in ", where, ": waited ", kPatienceSeconds, " s for ", kAwaited[static_cast<int>(stage_)],
        ".");
  Enter(Stage::Stuck);
}
