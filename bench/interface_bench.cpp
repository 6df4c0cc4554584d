/*
 * Measures a frame of an interface with 500 counters in two cases: nothing changes, or a single
 * number does. In both, the other side marks each text as changed before the same frame, so the
 * ratio shows what is saved by not rebuilding the rest. The constructor of Counters already runs
 * one frame, which keeps the first build out of the timing.
 */
#include "bench.h"
#include "engine/assets/template.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/text.h"

namespace {

// 500 currency counters, each with a background, an icon and a number.
struct Counters {
  Counters() {
    const engine::JsonPlace place{.file = "Counters.prefab"};
    const auto json = engine::ParseJson(R"({"canvas": "screen", "nodes": [
        {"use": "money", "at": [60, 40], "scale": 0.3, "count": 500, "columns": 10, "step": [105, 37]}]})",
                                        place);
    canvas = Copy(engine::ReadTemplate(*json, place))->Get<engine::Canvas>();
    texts = canvas->Object()->GetAllInChildren<engine::Text>();
    Frame();
  }

  // Runs a game frame and prepares the canvas for drawing, without the graphics driver.
  void Frame() {
    game.Frame();
    benchmark::DoNotOptimize(engine::CanvasWalk::Paint(*canvas).quads.data());
  }

  void RebuiltFrame() {
    for (engine::Text* text : texts) text->Object()->NoteChange();
    Frame();
  }

  // Stays the first member, so that it is destroyed last, after the Ref to its canvas.
  BenchGame game;
  Ref<engine::Canvas> canvas;
  std::vector<engine::Text*> texts;
};

void IdleInterface(benchmark::State& state) {
  Counters counters;
  Compare(state, [&] { counters.Frame(); }, [&] { counters.RebuiltFrame(); });
}
BENCHMARK(IdleInterface);

void InterfaceWithOneCountingNumber(benchmark::State& state) {
  Counters counters;
  int value = 0;
  const auto count = [&] {
    ++value;
    counters.texts[250]->SetText(std::to_string(value));
    counters.Frame();
  };
  Compare(state, count, [&] { counters.RebuiltFrame(); });
}
BENCHMARK(InterfaceWithOneCountingNumber);

}  // namespace
