// The race's settings and saved state, and the rules by which its runners advance.
#pragma once

#include <vector>

#include "staff/activities/race_event.h"

inline constexpr int kRaceLanes = 5;
inline constexpr int kPlayerLane = 2;
inline constexpr int kPrizeBoxes = 2;

struct OpenParams_MetaRaceEvent : engine::Asset {
  bool isOpen{};
  int64_t circleCountDownMins{};       // the countdown shown between races; it doesn't delay them
  float progressCountDownMins{};       // length of a race
  int64_t miniGameNeedPassLevelNum{};  // days of work needed to win; each moves the player one step
  float npcGoForwardTimeIntervalMin{};
  std::vector<std::shared_ptr<Template>> npcs;  // at least one for each lane

  static void Describe(Type<OpenParams_MetaRaceEvent>& type);
};

struct ManData {
  int runningManIdx = 0;    // index in `npcs`
  int lastForwardNums = 0;  // the steps already shown to the player
  int currForwardNums = 0;

  static void Describe(Type<ManData>& type);
};

struct MiniGameData {
  OrderedMap<int, ManData> manDatas;  // by lane; empty until the first race
  int lastLevel = 0;                  // the day on which the steps were last counted
  int64_t lastTimestamp = 0;          // when the rivals last advanced
  bool finalShown = false;            // the race is decided; CheckMiniGameForward then does nothing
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
  bool miniGameDayCompleted = false;  // won: no further race today
  FinishData finishData;
  MiniGameData miniGameData;
  int unclaimedBoxes = 0;  // boxes of the last prize that are not claimed yet

  // Returns the saved state, or a new one if the saved one is invalid.
  static RaceEventStorageData Load(const OpenParams_MetaRaceEvent& op);
  void Save() const;

  static void Describe(Type<RaceEventStorageData>& type);
};

// The player advances a step for each day of work. The rivals together get as many steps, or more if enough
// time has passed. None of them crosses the finishing line before the player has lost.
class ManDataHandler {
 public:
  ManDataHandler(RaceEventStorageData& record, const OpenParams_MetaRaceEvent& op);

  int playerRank = 1;  // a tie counts in favour of the player

  // Returns the lane's runner as an index in `npcs`. Between races, this is the runner of the next race.
  int RunnerOn(int lane);
  void PickRunners();   // puts new runners on the start line
  bool CheckForward();  // moves the runners forward; false if nobody had a step to take

 private:
  void PickNextRunners();
  bool StepRivals(int levelSteps);
  void StepOneRival();
  void RefreshRank();

  std::vector<int> next_;  // the runners of the next race; empty until needed
  RaceEventStorageData& record_;
  const OpenParams_MetaRaceEvent& op_;
};
