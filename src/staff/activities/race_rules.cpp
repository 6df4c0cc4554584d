/*
 * Keeps the saved record of the race and moves its runners. Load checks the record, creates it if
 * there is none and corrects its times. ManDataHandler draws the runners, and PickRunners puts
 * them on the lanes when a race begins. CheckForward, meant to be called again and again, moves
 * the rivals by levels or by time and the player by levels alone, then ranks the player and saves.
 */
#include "staff/activities/race_rules.h"

#include <numeric>

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "state/save/game_data.h"
#include "state/save/saved_time.h"
#include "state/save/staff_save_data.h"

namespace {

using ConstStrings::MetaHandle_RaceEventStorageData;

// The lanes that StepOneRival draws from. The player's lane must not be among them, or the rivals'
// steps would move the player.
constexpr int kRivalLanes[] = {0, 1, 3, 4};
constexpr int kMaxStepsAtOnce = 20;
constexpr int64_t kLatestTime = 253'402'300'800;  // the year 10000

// Checks the record against the current tuning too: one saved with a longer list of runners or a
// higher goal may no longer fit.
bool IsValid(const RaceEventStorageData& record, const OpenParams_MetaRaceEvent& op) {
  const MiniGameData& race = record.miniGameData;
  // The limits keep sums and differences of these times far from overflow.
  for (const int64_t time : {record.circleCountDownStartTs, record.progressCountDownEndTs,
                             record.miniGameStartTs, race.lastTimestamp}) {
    if (time < 0 || time > kLatestTime) return false;
  }
  if (record.miniGameStartLevel < 0 || race.lastLevel < 0) return false;
  if (record.unclaimedBoxes < 0 || record.unclaimedBoxes > kPrizeBoxes) return false;
  if (record.finishData.isFinished() && !record.isMiniGameOpen) return false;
  // Without runners, a record is valid only while no race is open, as before the first race.
  // Runners of a closed race stay in the record and are still checked below.
  if (race.manDatas.empty()) return !record.isMiniGameOpen;
  for (int lane = 0; lane < kRaceLanes; ++lane) {
    const ManData* man = race.manDatas.Find(lane);
    if (!man || man->runningManIdx < 0 || man->runningManIdx >= std::ssize(op.npcs)) return false;
    // Since the last count can't be negative, this also rules out a negative current count.
    if (man->lastForwardNums < 0 || man->lastForwardNums > man->currForwardNums) return false;
    // CheckForward relies on this. A count above the goal would give its clamp an upper limit
    // below 0, which std::clamp doesn't allow.
    if (man->currForwardNums > op.miniGameNeedPassLevelNum) return false;
  }
  return true;
}

}  // namespace

void OpenParams_MetaRaceEvent::Describe(Type<OpenParams_MetaRaceEvent>& type) {
  using Tuning = OpenParams_MetaRaceEvent;
  type.Fields<&Tuning::isOpen, &Tuning::circleCountDownMins, &Tuning::progressCountDownMins,
              &Tuning::miniGameNeedPassLevelNum, &Tuning::npcGoForwardTimeIntervalMin, &Tuning::npcs>();
}
DESCRIBED(OpenParams_MetaRaceEvent);

void ManData::Describe(Type<ManData>& type) {
  type.Fields<&ManData::runningManIdx, &ManData::lastForwardNums, &ManData::currForwardNums>();
}
DESCRIBED(ManData);

void MiniGameData::Describe(Type<MiniGameData>& type) {
  type.Fields<&MiniGameData::manDatas, &MiniGameData::lastLevel, &MiniGameData::lastTimestamp,
              &MiniGameData::finalShown, &MiniGameData::isFinishedNotSeeReddot>();
}
DESCRIBED(MiniGameData);

void RaceEventStorageData::Describe(Type<RaceEventStorageData>& type) {
  using Record = RaceEventStorageData;
  type.Fields<&Record::circleCountDownStartTs, &Record::progressCountDownEndTs, &Record::isMiniGameOpen,
              &Record::miniGameStartLevel, &Record::miniGameStartTs, &Record::miniGameDayCompleted,
              &Record::finishData, &Record::miniGameData, &Record::unclaimedBoxes>();
}
DESCRIBED(RaceEventStorageData);

RaceEventStorageData RaceEventStorageData::Load(const OpenParams_MetaRaceEvent& op) {
  using Record = RaceEventStorageData;
  engine::SaveDocument& file = StaffSaveData::File();
  file.Require<Record>(MetaHandle_RaceEventStorageData, "a race with a runner on each lane",
                       [&](const Record& record) { return IsValid(record, op); });
  // A new record starts the wait on the button at this moment and leaves the other fields at their
  // defaults.
  file.SetIfMissing(MetaHandle_RaceEventStorageData, Record{.circleCountDownStartTs = Time::UtcSeconds()});
  auto record = file.Get<Record>(MetaHandle_RaceEventStorageData);
  // SecondsSince and SecondsUntil correct times that were saved while the device's clock was ahead. The
  // caller must save the corrected record, or the waits would start again at each launch.
  for (int64_t* began :
       {&record.circleCountDownStartTs, &record.miniGameStartTs, &record.miniGameData.lastTimestamp})
    SavedTime::SecondsSince(*began);
  SavedTime::SecondsUntil(record.progressCountDownEndTs, ToInt(op.progressCountDownMins * 60));
  return record;
}

void RaceEventStorageData::Save() const { StaffSaveData::File().Set(MetaHandle_RaceEventStorageData, *this); }

// The runners

ManDataHandler::ManDataHandler(RaceEventStorageData& record, const OpenParams_MetaRaceEvent& op)
    : record_(record), op_(op) {
  // The rank isn't saved, so it is worked out from the steps in the record.
  RefreshRank();
}

// Before a race, this returns the draw that PickRunners will use, so the runners seen on the track
// beforehand are the ones that race.
int ManDataHandler::RunnerOn(int lane) {
  if (record_.isMiniGameOpen) return record_.miniGameData.manDatas.Get(lane).runningManIdx;
  PickNextRunners();
  return next_[lane];
}

void ManDataHandler::PickNextRunners() {
  // Keeps an existing draw, so that repeated calls agree. PickRunners empties the list, and the
  // next race gets a new draw.
  if (!next_.empty()) return;
  next_.resize(op_.npcs.size());
  std::iota(next_.begin(), next_.end(), 0);
  // Shuffles only the first places, one per lane, so no runner appears twice. With 8 runners, lane
  // 0 draws from places 0 to 7 and lane 1 from 1 to 7. There must be at least as many runners as
  // lanes, or at() throws.
  for (int lane = 0; lane < kRaceLanes; ++lane)
    std::swap(next_.at(lane), next_.at(Random::Range(lane, static_cast<int>(next_.size()))));
}

void ManDataHandler::PickRunners() {
  PickNextRunners();
  // Starts from the current level and time, so that nothing before the race yields steps.
  MiniGameData race{.lastLevel = GameData::CurrLevel(), .lastTimestamp = Time::UtcSeconds()};
  for (int lane = 0; lane < kRaceLanes; ++lane) race.manDatas[lane] = {.runningManIdx = next_[lane]};
  next_.clear();
  record_.miniGameData = std::move(race);
  RefreshRank();
}

// Returns true if steps were due, in which case the record has been saved. Otherwise the record
// stays as it was.
bool ManDataHandler::CheckForward() {
  MiniGameData& race = record_.miniGameData;
  if (race.manDatas.empty()) return false;
  const int levelSteps = GameData::CurrLevel() - race.lastLevel;
  if (!StepRivals(levelSteps)) return false;  // if no rival has a step to take, neither has the player

  if (!record_.finishData.isFail) {  // days worked after a loss don't count
    int& steps = race.manDatas[kPlayerLane].currForwardNums;
    // Stops at the goal: with a goal of 5, 4 steps taken and 3 new levels, only 1 step is added. A
    // level lower than before adds 0.
    steps += std::clamp<int64_t>(levelSteps, 0, op_.miniGameNeedPassLevelNum - steps);
  }
  RefreshRank();
  race.lastLevel = GameData::CurrLevel();
  record_.Save();
  return true;
}

bool ManDataHandler::StepRivals(int levelSteps) {
  int64_t& last = record_.miniGameData.lastTimestamp;
  const int timeSteps =
      FloorToInt(ShareOf(SavedTime::SecondsSince(last), op_.npcGoForwardTimeIntervalMin * 60));
  // Takes the larger number, not the sum: 2 steps by level and 3 by time make 3. After a long
  // absence, 30 steps by time become 20.
  const int steps = std::min(std::max(levelSteps, timeSteps), kMaxStepsAtOnce);
  if (steps <= 0) return false;
  Log("Npc要走几次?:", steps, " times_level:", levelSteps, " times_ts:", timeSteps);
  // Draws a rival for each step, so one rival may take several of them.
  for (int step = 0; step < steps; ++step) StepOneRival();
  // Restarts the interval even if the steps came from levels, and drops the steps above the limit.
  last = Time::UtcSeconds();
  return true;
}

void ManDataHandler::StepOneRival() {
  const int lane = kRivalLanes[Random::Range(0, static_cast<int>(std::size(kRivalLanes)))];
  int& steps = record_.miniGameData.manDatas[lane].currForwardNums;
  // Until the player has lost, rivals wait one step before the goal: with a goal of 5 they stop at
  // 4, so none arrives before the player. After a loss they may reach 5. A step drawn for a
  // waiting rival is lost.
  if (steps < op_.miniGameNeedPassLevelNum - (record_.finishData.isFail ? 0 : 1)) ++steps;
}

void ManDataHandler::RefreshRank() {
  const OrderedMap<int, ManData>& lanes = record_.miniGameData.manDatas;
  const int own = lanes.Get(kPlayerLane).currForwardNums;
  // Only runners strictly ahead count, so a tie favours the player: with 3 own steps against 4, 3,
  // 2 and 1, the rank is 2.
  playerRank =
      1 + std::ranges::count_if(lanes, [own](const auto& lane) { return lane.second.currForwardNums > own; });
}
