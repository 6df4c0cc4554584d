#pragma once

#include "app/human_traits.h"
#include "framework/engine_names.h"
#include "state/tables/enums.h"

class CareerBot;
class HomeBot;
class StickBot;
class StoryBot;

struct PlayedDay {
  int day = 0;
  EnumGameStepType step = EnumGameStepType::None;
  int percent = 0;    // when the finish button was pressed
  float seconds = 0;  // from the start of the level to the finish button
  uint64_t goldBefore = 0;
  uint64_t goldAfter = 0;  // after returning home

  std::string Line() const;
};

// Plays day after day in place of a person. The player's character works by itself, or is steered with the
// stick where it can't; everything else is a tap on something within a finger's reach, so a missing, covered
// or dead button stops this bot as it would stop a person.
class DayBot : public Component {
 public:
  // Done and Stuck stay last, as HasEnded expects. kAwaited has a text for each of the others, in this order.
  enum class Stage { GoToWork, Work, Cheer, TakeReward, GoHome, Done, Stuck };

  // Starts with the saved day and outlives scenes. With `person`, the character never works by itself: the
  // bot steers it all the time, with that person's faults.
  static DayBot* Begin(int days, std::optional<HumanTraits> person = {});
  static bool ClosePopUp();  // closes one of the views that open by themselves; false if there is none
  static void UseSkill();    // taps the first skill button, unless it is dimmed

  Stage stage() const { return stage_; }
  bool HasEnded() const { return stage_ >= Stage::Done; }

  std::function<void(const PlayedDay&)> onDay;  // called at home, once the Play button is in reach
  std::function<void()> onEnd;                  // called when all days are done, or when stuck
  Ref<StoryBot> stories;
  int advertEvery = 3;    // days between adverts in a career; prices are balanced for 3
  Ref<CareerBot> career;  // if null, the bot ignores the tasks
  Ref<HomeBot> home;      // if set, lives at home like a person, in place of `career`

  void OnFrame() override;

 private:
  // These four return whether they were busy. If so, the bot does nothing else until its next glance.
  bool LiveAtHome();
  bool FollowStory();
  bool FollowCareer();
  static bool LeaveTaskBook();

  void GoToWork();
  void Work();
  void SteerIfNobodyDoes();
  void Steer();
  bool WantsWindowClosed();  // call it once per glance: it counts how long a window has been open
  void Cheer();
  void TakeReward();
  void GoHome();

  void Enter(Stage next);
  void GiveUp();

  std::optional<HumanTraits> person_;
  Stage stage_ = Stage::GoToWork;
  int daysLeft_ = 0;
  PlayedDay today_;
  bool isPark_ = false;
  Ref<StickBot> stick_;    // destroyed with the level
  double levelStart_ = 0;  // game time
  float progress_ = 0;
  int rewardTaps_ = 0;
  int careerDoneCount_ = 0, homeDoneCount_ = 0;
  float untilGlance_ = 0;
  float waited_ = 0;         // seconds without progress
  float windowSeconds_ = 0;  // how long a window has been open
};
