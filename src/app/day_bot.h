#pragma once

#include "app/human_traits.h"
#include "framework/engine_names.h"
#include "state/tables/enums.h"

class CareerBot;
class HomeBot;
class StickBot;
class StoryBot;

// What became of one day.
struct PlayedDay {
  int day = 0;
  EnumGameStepType step = EnumGameStepType::None;
  int percent = 0;    // when the finish button was pressed
  float seconds = 0;  // from the start of the level until then
  uint64_t goldBefore = 0;
  uint64_t goldAfter = 0;  // at home again

  std::string Line() const;
};

// Stands in for the player, day after day. The worker does the work by himself, or is steered with the stick
// where he wouldn't; all else is a tap on what a finger could reach, so a button that is missing, covered or
// dead stops this as it would stop a person.
class DayBot : public Component {
 public:
  enum class Stage { GoToWork, Work, Cheer, TakeReward, GoHome, Done, Stuck };

  // From the saved day on; it outlives scenes. With a person's faults he steers all the work himself.
  static DayBot* Begin(int days, std::optional<HumanTraits> person = {});
  static bool ClosePopUp();  // one of the views that open unasked; false when there is none
  static void UseSkill();    // the first that he has left

  Stage stage() const { return stage_; }
  bool HasEnded() const { return stage_ >= Stage::Done; }

  std::function<void(const PlayedDay&)> onDay;  // at home, with the Play button in reach
  std::function<void()> onEnd;                  // done, or stuck and an error line has said where
  Ref<StoryBot> stories;
  int advertEvery = 3;    // days of a career; the prices are planned for this
  Ref<CareerBot> career;  // none: he leaves the tasks alone
  Ref<HomeBot> home;      // none: he closes what opens there, and goes to work

  void OnFrame() override;

 private:
  std::optional<HumanTraits> person_;
  bool LiveAtHome();
  bool FollowStory();
  bool FollowCareer();
  static bool LeaveTaskBook();
  void GoToWork();
  void Work();
  void SteerIfNobodyDoes();
  void Steer();
  bool WantsWindowClosed();
  void Cheer();
  void TakeReward();
  void GoHome();

  void Enter(Stage next);
  void GiveUp();

  Stage stage_ = Stage::GoToWork;
  int daysLeft_ = 0;
  PlayedDay today_;
  bool isPark_ = false;
  Ref<StickBot> stick_;    // goes with the level
  double levelStart_ = 0;  // game time
  float progress_ = 0;
  int rewardTaps_ = 0;
  int careerDoneCount_ = 0, homeDoneCount_ = 0;
  float untilGlance_ = 0;
  float waited_ = 0;         // seconds since anything went forward
  float windowSeconds_ = 0;  // that one has stood open
};
