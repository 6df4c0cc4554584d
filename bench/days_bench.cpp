// Measures the longest frames from the launch through three days with all companions, including drawing but
// not the graphics driver. The days start with day 1 or with day 17, whose garden is full of garbage.
#include <sys/resource.h>

#include "app/day_bot.h"
#include "bench.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/desktop_adverts.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "level/game_manager.h"
#include "sdk/adverts/ferrow_sdk_listener.h"
#include "staff/house/staff_manager.h"
#include "state/save/staff_save_data.h"

namespace {

constexpr int kDays = 3;
constexpr int kRuns = 5;
constexpr float kFrameSeconds = 1 / 60.f;
// A scene's first frames count as entering it: the transition opens, and the scene is first drawn.
constexpr int kBlackFrames = 9;
constexpr int kPreloadingFrames = 15;

struct Frame {
  const char* phase;
  double milliseconds;
};

bool HasStarted() {
  if (engine::ActiveSceneName() == "GameScene") return GameManager::gameStart();
  return StaffManager::Instance() && StaffManager::Instance()->curStaffScene;
}

std::vector<Frame> PlayDays(int firstDay) {
  BenchGame bench;
  engine::Host::SetApplication(std::make_unique<engine::DesktopAdverts>(FerrowSDKListener::kObjectName));
  engine::Screen::SetSize(1080, 2400);
  engine::Saves::Player().Set("petList", std::vector{101, 102, 103});
  engine::Saves::Player().Set("chapter", firstDay);
  engine::LoadScene("LoadingScene");
  const DayBot* player = DayBot::Begin(kDays);

  std::vector<Frame> frames;
  bool isLaunched = false;
  int sinceStart = 0;
  while (!player->HasEnded()) {
    const double start = ThreadMilliseconds();
    bench.game->Advance(kFrameSeconds);
    engine::Display::DrawDry();
    const double taken = ThreadMilliseconds() - start;

    sinceStart = HasStarted() ? sinceStart + 1 : 0;
    const bool isInLevel = engine::ActiveSceneName() == "GameScene", shows = sinceStart > kBlackFrames;
    if (shows && !isLaunched) {
      isLaunched = true;
      StaffSaveData::UnlockRoleFriends(1);
    }
    // On the desktop, a placeholder covers the screen during an advert.
    const bool showsAdvert = engine::DebugGui::Covers(engine::Screen::Size() / 2.f);
    const char* phase = !isLaunched   ? "launch"
                        : showsAdvert ? "advert"
                        : isInLevel   ? (shows ? "level" : "entering")
                                      : (shows ? "house" : "coming_home");
    // BenchGame has no window, so all preloading ends in one frame instead of being spread over several.
    if (shows && !isInLevel && sinceStart < kPreloadingFrames) phase = "preloading";
    frames.push_back({phase, taken});
  }
  if (player->stage() == DayBot::Stage::Stuck) frames.clear();
  return frames;
}

// All runs play the same frames, so each frame's best time counts: a busy machine can only make it slower.
void LongestFrames(benchmark::State& state) {
  std::vector<Frame> best;
  for (auto _ : state) {
    const std::vector<Frame> frames = PlayDays(state.range(0));
    if (frames.empty()) return state.SkipWithError("the days were not played through");
    if (best.empty()) {
      best = frames;
      rusage usage;
      getrusage(RUSAGE_SELF, &usage);
      // This is the peak of the whole process, so run no other benchmark before this one.
      state.counters["peak_rss_mb"] = usage.ru_maxrss / 1024.0;
    }
    if (frames.size() != best.size()) return state.SkipWithError("the runs differ");
    for (size_t i = 0; i < best.size(); i++)
      best[i].milliseconds = std::min(best[i].milliseconds, frames[i].milliseconds);
  }
  std::ranges::sort(best, {}, &Frame::milliseconds);
  for (const Frame& frame : best) state.counters[Concat(frame.phase, "_ms")] = frame.milliseconds;
  state.counters["median_ms"] = best[best.size() / 2].milliseconds;
}
BENCHMARK(LongestFrames)
    ->ArgName("from_day")
    ->Arg(1)
    ->Arg(17)
    ->Iterations(kRuns)
    ->Unit(benchmark::kMillisecond);

}  // namespace
