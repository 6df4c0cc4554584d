/*
 * Plays real levels by themselves and times single frames of them, for each entry of kPlayedKinds
 * with and without companions. WorkingDay owns the running game: KeepWorking must come before each
 * timed Frame, as it creates the game on the first call and replaces it near the end of the level.
 * LevelFrame times Frame next to a count over a fixed grid, and reports averages, the 99th
 * percentile and the ratio.
 */
#include "app/day_bot.h"
#include "bench.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "level/work/grass/cut_grass_data.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"
#include "support/kinds.h"

namespace {

// A real level that plays itself. It starts over whenever the finish button would appear.
class WorkingDay {
 public:
  WorkingDay(int day, bool withCompanions) : day_(day), withCompanions_(withCompanions) {}

  void KeepWorking() {
    if (game_ && Player().IsFrozen()) DayBot::ClosePopUp();
    // Once progress reaches quickFinishPopProgress, the old game is dropped and a new one is
    // brought to the point where the player begins work. The first call has no game yet and takes
    // the same steps.
    if (game_ && Step().progress < Step().quickFinishPopProgress) return;
    game_.reset();
    game_.emplace();
    if (withCompanions_) engine::Saves::Player().Set("petList", std::vector{101, 102, 103});
    SceneCommon::Init();
    if (withCompanions_) StaffSaveData::UnlockRoleFriends(1);
    GameData::SetCurrLevel(day_);
    GameTest::s_isPlayAuto = true;
    MainGameScene::mayStartAlone = true;
    engine::LoadScene("GameScene");
    while (!GameManager::gameStart() || !Player().beginWork) Frame();
  }
  void Frame() { game_->Frame(); }

  static BaseStepClass& Step() { return *PlayManager::instance->currentStepClass; }
  static Src_PlayerControl& Player() { return *PlayManager::instance->player; }

 private:
  int day_;
  bool withCompanions_;
  std::optional<BenchGame> game_;
};

// Times a whole frame without drawing against one count of the finished cells in a lawn's grid, which is all
// that a plain progress bar needs.
void LevelFrame(benchmark::State& state, int number) {
  using Clock = std::chrono::steady_clock;
  using Microseconds = std::chrono::duration<double, std::micro>;
  WorkingDay day(number, state.range(0) > 0);
  const std::vector<JudgeInteractionData> lawn(CutGrassData::kGridSize * CutGrassData::kGridSize);
  std::vector<double> frames;
  Microseconds ours{}, plain{};
  for (auto _ : state) {
    // Stays outside the timed part, since it may load a whole level.
    day.KeepWorking();
    const auto start = Clock::now();
    day.Frame();
    const auto between = Clock::now();
    benchmark::DoNotOptimize(lawn.data());
    auto cut = std::ranges::count_if(lawn, &JudgeInteractionData::isInteracted);
    benchmark::DoNotOptimize(cut);
    plain += Clock::now() - between;
    ours += between - start;
    frames.push_back(Microseconds(between - start).count());
    state.SetIterationTime(std::chrono::duration<double>(between - start).count());
  }
  std::ranges::sort(frames);
  state.counters["ours_us"] = ours.count() / frames.size();
  // Needs the frames sorted: of 5000 it takes index 4950.
  state.counters["p99_us"] = frames[frames.size() * 99 / 100];
  state.counters["plain_us"] = plain.count() / frames.size();
  state.counters["ratio"] = ours / plain;
  state.counters["workers"] = WorkingDay::Player().listPlayerAndEmployee.size();
}

// Its initializer registers the benchmarks before main() runs, because their names and days come
// from a table and not from BENCHMARK lines.
const bool kEveryKindIsListed = [] {
  for (const PlayedKind& kind : kPlayedKinds) {
    benchmark::RegisterBenchmark(Concat("LevelFrame/", kind.name).c_str(), LevelFrame, kind.largestDay)
        ->ArgName("companions")
        ->Arg(0)
        ->Arg(4)
        ->Iterations(5000)
        ->UseManualTime();
  }
  return true;
}();

}  // namespace
