#include "bench.h"
#include "level/progress/judge_interaction_use_cell.h"

namespace mowing_bench {
namespace {

constexpr float kMowerRadius = 0.8f;
constexpr float kFrameWay = 0.06f;
constexpr int kLaneFrames = 130;
constexpr float kCellSide = 10.f / 256;

JudgeInteractionUseCell Lawn(int cells) {
  return {kZero, Vec3(cells * kCellSide + 0.1f), cells, cells, EPlaneModel::XZ, /*noUVScale=*/true};
}

void MowALane(JudgeInteractionUseCell& lawn) {
  for (int frame = 0; frame < kLaneFrames; ++frame) {
    const Vec3 at{frame * kFrameWay - 4, 0, 0};
    if (lawn.IsNotInteractedByRadius(at, kMowerRadius))
      benchmark::DoNotOptimize(lawn.SetInteracted2(at, kMowerRadius, 0));
  }
}

// Times mowing one lane through long grass, on the lawn of day 1 and on one ten times as large with cells of
// the same size. The ratio is the large lawn's time divided by that of day 1.
void MowingOnALawnTenTimesAsLarge(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  BenchGame game;
  const JudgeInteractionUseCell fresh[] = {Lawn(256), Lawn(810)};
  std::chrono::duration<double, std::micro> took[2]{};
  for (auto _ : state) {
    for (int size : {0, 1}) {
      JudgeInteractionUseCell lawn = fresh[size];
      const auto start = Clock::now();
      MowALane(lawn);
      took[size] += Clock::now() - start;
    }
  }
  state.counters["frame_us"] = {took[0].count() / kLaneFrames, benchmark::Counter::kAvgIterations};
  state.counters["ratio"] = took[1] / took[0];
}
BENCHMARK(MowingOnALawnTenTimesAsLarge);

// Times the search for the closest long grass against looking at every cell. The search starts in the centre
// of a mown patch, whose radius is the argument.
void ClosestLongGrass(benchmark::State& state) {
  BenchGame game;
  JudgeInteractionUseCell lawn = Lawn(256);
  lawn.SetInteracted2(kZero, state.range(), 0);
  Compare(
      state, [&] { benchmark::DoNotOptimize(lawn.GetClosestPos(kZero)); },
      [&] {
        float least = INFINITY;
        for (int row = 0; row < lawn.row(); ++row) {
          for (int column = 0; column < lawn.column(); ++column) {
            if (!lawn.Data(row, column).isInteracted)
              least = std::min(least, Length(lawn.GetWorldPos(row, column)));
          }
        }
        benchmark::DoNotOptimize(least);
      });
}
BENCHMARK(ClosestLongGrass)->Arg(1)->Arg(3)->Arg(6);

}  // namespace
}  // namespace mowing_bench
