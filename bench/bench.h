#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <optional>

#include "app/types.h"
#include "engine/engine.h"
#include "framework/engine_names.h"

// The engine without a window, with a data folder of its own.
class BenchGame {
 public:
  BenchGame() {
    std::string pattern = std::filesystem::temp_directory_path() / "greenhold-bench-XXXXXX";
    dataFolder = mkdtemp(pattern.data());
    game.emplace(engine::Settings{.dataFolder = dataFolder, .types = GameTypes()});
  }
  ~BenchGame() {
    game.reset();
    std::filesystem::remove_all(dataFolder);
  }

  void Frame() { game->GameFrame(engine::kLongestGameFrame); }

  std::filesystem::path dataFolder;
  std::optional<engine::Engine> game;
};

// Processor time of this thread: a busy machine adds little to it.
inline double ThreadMilliseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

// Times our implementation against the simplest one that does the same job. They run in turns, so that a busy
// machine slows both equally. Reports both in microseconds, and their ratio: below 1, ours is faster.
template <class Ours, class Plain>
void Compare(benchmark::State& state, Ours ours, Plain plain) {
  using Clock = std::chrono::steady_clock;
  std::chrono::duration<double, std::micro> oursTook{}, plainTook{};
  for (auto _ : state) {
    const auto start = Clock::now();
    ours();
    const auto between = Clock::now();
    plain();
    oursTook += between - start;
    plainTook += Clock::now() - between;
  }
  state.counters["ours_us"] = {oursTook.count(), benchmark::Counter::kAvgIterations};
  state.counters["plain_us"] = {plainTook.count(), benchmark::Counter::kAvgIterations};
  state.counters["ratio"] = oursTook / plainTook;
}
