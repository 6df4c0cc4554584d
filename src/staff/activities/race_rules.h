// What is tuned and saved of the race, and how its runners advance.
#pragma once

#include <vector>

#include "staff/activities/race_event.h"

inline constexpr int kRaceLanes = 5;
inline constexpr int kPlayerLane = 2;
inline constexpr int kPrizeBoxes = 2;

struct OpenParams_MetaRaceEvent : engine::Asset {
  bool isOpen{};
  int64_t circleCountDownMins{};       // of the countdown between races, which gates nothing
  float progressCountDownMins{};       // of a race
  int64_t miniGameNeedPassLevelNum{};  // days of work to win, and steps to the finish line
  float npcGoForwardTimeIntervalMin{};
  std::vector<std::shared_ptr<Template>> npcs;  // at least one for each lane

  static void Describe(Type<OpenParams_MetaRaceEvent>& type);
};

struct ManData {
  int runningManIdx = 0;    // in `npcs`
  int lastForwardNums = 0;  // the steps that the player has been shown
  int currForwardNums = 0;

  static void Describe(Type<ManData>& type);
};

struct MiniGameData {
  OrderedMap<int, ManData> manDatas;  // by lane; empty until the first race
  int lastLevel = 0;                  // when the steps were last counted
  int64_t lastTimestamp = 0;          // when the rivals' were
  bool finalShown = false;            // the tick moves nobody any more
  bool isFinishedNotSeeReddot = false;

  static void Describe(Type<MiniGameData>& type);
};

// Times are UTC seconds.
struct RaceEventStorageData {
  int64_t circleCountDownStartTs = 0;
  int64_t progressCountDownEndTs = 0;
  bool isMiniGameOpen = false;
  int miniGameStartLevel = 0;
  int64_t miniGameStartTs = 0;
  bool miniGameDayCompleted = false;  // won: no more until a later day
  FinishData finishData;
  MiniGameData miniGameData;
  int unclaimedBoxes = 0;  // of the last prize

  // A fresh one in place of an unfit one.
  static RaceEventStorageData Load(const OpenParams_MetaRaceEvent& op);
  void Save() const;

  static void Describe(Type<RaceEventStorageData>& type);
};

// The player takes a step for each day of work. The rivals share as many, or more when time has passed, but
// none crosses the line before the race is lost.
class ManDataHandler {
 public:
  ManDataHandler(RaceEventStorageData& record, const OpenParams_MetaRaceEvent& op);

  int playerRank = 1;  // a tie counts for him

  int RunnerOn(int lane);  // in `npcs`; while no race is open, of the next one
  void PickRunners();      // all on the start line
  bool CheckForward();     // false when no step was due

 private:
  void PickNextRunners();
  bool StepRivals(int levelSteps);
  void StepOneRival();
  void RefreshRank();

  std::vector<int> next_;  // the runners of the next race, once somebody has asked
  RaceEventStorageData& record_;
  const OpenParams_MetaRaceEvent& op_;
};
