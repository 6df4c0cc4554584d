#include "app/day_bot.h"

#include "app/career_bot.h"
#include "app/finger.h"
#include "app/home_bot.h"
#include "app/stick_bot.h"
#include "app/story_bot.h"
#include "characters/staff_ai_base.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/interface/pointer.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/ui.h"
#include "level/companions/com_ai.h"
#include "level/dinosaur_park/spec_level_views.h"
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
#include "state/spec_level_handle.h"

namespace {

constexpr float kGlanceSeconds = 0.3f;  // about a person's reaction time
constexpr float kPatienceSeconds = 60;
constexpr float kSecondsToBegin = 15;  // for the character to start work by itself, greeting included
constexpr int kMaxRewardTaps = 3;      // after this many taps in vain, the bot declines the reward

constexpr std::string_view kPlay = "btnPlay";
constexpr std::string_view kFinish = "btn_quickFinish";
constexpr std::string_view kReward = "View_CompletedUI/reward";
constexpr std::string_view kNoThanks = "View_CompletedUI/no_thanks";

// What the bot waits for in each stage.
constexpr std::string_view kAwaited[] = {"the Play button to lead into a level",
                                         "the work to go on, or the finish button", "the result view",
                                         "the reward to be given", "the Play button at home"};

// Closes a window at home, such as one that a story's last tap opened.
void CloseWindowAtHome() {
  if (!PlayManager::instance && !Finger::Tap(StoryBot::NextTap()))
    Finger::Tap(Finger::CloseButton(Finger::Window::Any));
}

bool AdvertShows() { return engine::DebugGui::Covers(engine::Screen::Size() / 2.f); }

const BaseStepClass* CurrentStep() {
  return PlayManager::instance ? PlayManager::instance->currentStepClass.Get() : nullptr;
}

int PercentOf(const BaseStepClass& step) { return FloorToInt(step.progress * 100); }

}  // namespace

std::string PlayedDay::Line() const {
  const int tenths = RoundToInt(seconds * 10);
  return Concat("day ", day, " ", step, " finished at ", percent, " % after ", tenths / 10, ".", tenths % 10,
                " s, gold ", goldBefore, " -> ", goldAfter);
}

DayBot* DayBot::Begin(int days, std::optional<HumanTraits> person) {
  SceneObject* object = SceneObject::Create("DayBot");
  object->KeepAcrossScenes();
  DayBot* player = object->Add<DayBot>();
  player->stories = object->Add<StoryBot>();
  player->daysLeft_ = days;
  player->person_ = person;
  player->Enter(Stage::GoToWork);
  return player;
}

bool DayBot::ClosePopUp() { return Finger::Tap(Finger::CloseButton(Finger::Window::Unasked)); }

void DayBot::UseSkill() {
  SceneObject* skill = engine::FindControl("skills/skill");
  if (skill && !skill->NeedChild("dim")->IsActiveSelf()) Finger::Tap(skill);
}

// A simulated person leaves a window open for a while. If `person_` is empty, the bot closes it at once.
bool DayBot::WantsWindowClosed() {
  const bool isOpen = Finger::CloseButton(Finger::Window::Unasked) != nullptr;
  windowSeconds_ = isOpen ? windowSeconds_ + kGlanceSeconds : 0;
  return isOpen && (!person_ || windowSeconds_ > person_->leavesOpen);
}

void DayBot::OnFrame() {
  if (HasEnded()) return;
  if (person_ && person_->tapsTwice) Finger::TapAgain();
  waited_ += Time::UnscaledFrameSeconds();
  if (waited_ > kPatienceSeconds) return GiveUp();
  untilGlance_ -= Time::UnscaledFrameSeconds();
  if (untilGlance_ > 0) return;
  untilGlance_ = kGlanceSeconds;
  if (AdvertShows() || LiveAtHome()) return;
  if (!home && (FollowStory() || FollowCareer() || LeaveTaskBook())) return;
  if ((WantsWindowClosed() && ClosePopUp()) || Finger::Tap(Finger::CloseButton(Finger::Window::OnTheMap)))
    return;

  // A stage ends when its tap has taken effect, so a tap that missed is simply repeated.
  if (stage_ == Stage::GoToWork) return GoToWork();
  if (stage_ == Stage::Work) return Work();
  if (stage_ == Stage::Cheer) return Cheer();
  if (stage_ == Stage::TakeReward) return TakeReward();
  GoHome();
}

bool DayBot::LiveAtHome() {
  if (!home || PlayManager::instance) return false;
  const bool isBusy = home->Act(stage_ == Stage::GoToWork);
  if (home->DoneCount() != homeDoneCount_) {
    homeDoneCount_ = home->DoneCount();
    waited_ = 0;
  }
  return isBusy;
}

// Taps through a running story. Returns false if there is none, or if it is only waiting for the Play button.
bool DayBot::FollowStory() {
  if (!StoryBot::WantsAttention()) return false;
  if (!Finger::Tap(StoryBot::NextTap())) ClosePopUp();
  return true;
}

bool DayBot::FollowCareer() {
  if (!career || StaffStoryManager::IsPlaying() || (stage_ != Stage::GoToWork && stage_ != Stage::GoHome))
    return false;
  if (career->DoneCount() != careerDoneCount_) {
    careerDoneCount_ = career->DoneCount();
    waited_ = 0;
  }
  return career->ActAtHome();
}

// Closes the task book, which opens by itself when a task is complete. The first reward can't be declined, so
// this waits for the finger that points at it.
bool DayBot::LeaveTaskBook() {
  const Ref<StaffView_AchieveTask> book = StaffView_MainUI::View_TaskAchievePop;
  if (!book || !book->Object()->IsActive()) return false;
  if (!book->IsFirstReward() && !Finger::Tap(StoryBot::NextTap())) Finger::Tap(book->close_Button);
  return true;
}

void DayBot::GoToWork() {
  if (!PlayManager::instance || !GameManager::gameStart()) {
    if (!Finger::Tap(kPlay)) CloseWindowAtHome();
    return;
  }
  today_ = {.day = GameData::CurrLevel(),
            .step = PlayManager::instance->currentStepType,
            .goldBefore = GameData::CurrGold()};
  isPark_ = SpecLevelHandle::s_canEnter;
  levelStart_ = Time::ExactGame();
  progress_ = 0;
  rewardTaps_ = 0;
  Enter(Stage::Work);
}

void DayBot::Work() {
  const BaseStepClass* step = CurrentStep();
  if (!step) return;
  if (PlayManager::instance->IsWorkOver()) {
    today_.percent = PercentOf(*step);
    return Enter(Stage::Cheer);
  }
  if (step->progress != progress_) {  // it can also fall: a retry starts at 0
    progress_ = step->progress;
    waited_ = 0;
  }
  today_.seconds = static_cast<float>(Time::ExactGame() - levelStart_);
  if (person_) {
    Steer();
  } else {
    SteerIfNobodyDoes();
  }
  if (!Finger::Tap(kFinish) && career && career->WantsSkill()) UseSkill();
}

void DayBot::Steer() {
  if (stick_ || !PlayManager::instance->player->metRoomMaster) return;
  stick_ = PlayManager::instance->player->Add<StickBot>();
  stick_->person = *person_;
}

void DayBot::SteerIfNobodyDoes() {
  Src_PlayerControl& worker = *PlayManager::instance->player;
  if (stick_ || !worker.beginWork || worker.Get<Com_AI>() || progress_ > 0 || waited_ < kSecondsToBegin)
    return;
  GameTest::s_isPlayAuto = false;
  worker.AIController->SetOpenAI(false);
  stick_ = worker.Add<StickBot>();
}

void DayBot::Cheer() {
  if (UI::getView<View_CompletedUI>() || UI::getView<View_SpecLevel_Finished>()) Enter(Stage::TakeReward);
}

void DayBot::TakeReward() {
  const View_CompletedUI* result = UI::getView<View_CompletedUI>();
  if (!result || !result->button_RootTs->IsActive()) return Enter(Stage::GoHome);
  if (career && !result->bool_FreeGet && today_.day % advertEvery != 0) {
    Finger::Tap(kNoThanks);
    return;
  }
  if (rewardTaps_ >= kMaxRewardTaps && Finger::Tap(kNoThanks)) return;
  if (Finger::Tap(kReward)) ++rewardTaps_;
}

void DayBot::GoHome() {
  if (CurrentStep() && GameManager::gameStart() && !CurrentStep()->isSuccess)
    return Enter(Stage::GoToWork);  // an invitation led straight from one park into the next
  if (PlayManager::instance || !engine::FindControl(kPlay)) return CloseWindowAtHome();
  if (isPark_) return Enter(Stage::GoToWork);  // the day itself still has to be played
  today_.goldAfter = GameData::CurrGold();
  if (onDay) onDay(today_);
  --daysLeft_;
  Enter(daysLeft_ > 0 ? Stage::GoToWork : Stage::Done);
}

void DayBot::Enter(Stage next) {
  stage_ = next;
  waited_ = 0;
  if (next == Stage::GoToWork) GameTest::s_isPlayAuto = !person_;
  if (HasEnded() && onEnd) onEnd();
}

void DayBot::GiveUp() {
  std::string where = engine::ActiveSceneName();
  if (stage_ != Stage::GoToWork) where += Concat(" on day ", today_.day, " ", today_.step);
  if (const BaseStepClass* step = CurrentStep(); step && step->player)
    where += Concat(" at ", PercentOf(*step), " %, the worker at ", step->player->Object()->Position());
  Error("Stuck in ", where, ": waited ", kPatienceSeconds, " s for ", kAwaited[static_cast<int>(stage_)],
        ".");
  Enter(Stage::Stuck);
}
