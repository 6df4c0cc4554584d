#include "bench.h"
#include "engine/scene/scenes.h"
#include "engine/storage/storage.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "state/save/game_data.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"

namespace {

constexpr int kLargestLawnDay = 27;

// The real level, played by itself. It starts over whenever the finish button would show.
class MowingDay {
 public:
  explicit MowingDay(bool withCompanions) : withCompanions_(withCompanions) {}

  void KeepWorking() {
    if (game_ && Step().progress < Step().quickFinishPopProgress && !Player().isOutControll()) return;
    game_.reset();
    game_.emplace();
    if (withCompanions_) engine::Storage::Player().Set("petList", std::vector{101, 102, 103});
    SceneCommon::Init();
    if (withCompanions_) StaffSaveData::UnlockRoleFriends(1);
    GameData::SetCurrLevel(kLargestLawnDay);
    GameTest::s_isPlayAuto = true;
    MainGameScene::mayStartAlone = true;
    engine::LoadScene("GameScene");
    while (!GameManager::gameStart() || !Player().beginWork) Frame();
  }
  void Frame() { game_->Frame(); }

  static BaseStepClass& Step() { return *PlayManager::instance->currentStepClass; }
  static Src_PlayerControl& Player() { return *PlayManager::instance->player; }

 private:
  bool withCompanions_;
  std::optional<BenchGame> game_;
};

// A whole frame without drawing, against only counting the lawn's cut cells once, as a plain progress bar
// would.
void LevelFrame(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  using Microseconds = std::chrono::duration<double, std::micro>;
  MowingDay day(state.range(0) > 0);
  std::vector<double> frames;
  Microseconds ours{}, plain{};
  for (auto _ : state) {
    day.KeepWorking();
    const auto start = Clock::now();
    day.Frame();
    const auto between = Clock::now();
    const JudgeInteractionUseCell& lawn = *MowingDay::Step().stepJudgeInteractionUseCellList[0];
    int cut = 0;
    for (int row = 0; row < lawn.row(); row++) {
      for (int column = 0; column < lawn.column(); column++) cut += lawn.Data(row, column).isInteracted;
    }
    benchmark::DoNotOptimize(cut);
    plain += Clock::now() - between;
    ours += between - start;
    frames.push_back(Microseconds(between - start).count());
    state.SetIterationTime(std::chrono::duration<double>(between - start).count());
  }
  std::ranges::sort(frames);
  state.counters["ours_us"] = ours.count() / frames.size();
  state.counters["p99_us"] = frames[frames.size() * 99 / 100];
  state.counters["plain_us"] = plain.count() / frames.size();
  state.counters["ratio"] = ours / plain;
  state.counters["workers"] = MowingDay::Player().listPlayerAndEmployee.size();
}
BENCHMARK(LevelFrame)->ArgName("companions")->Arg(0)->Arg(4)->Iterations(10000)->UseManualTime();

}  // namespace
