#include "bench.h"
#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"

namespace {

// Times building a large plot with its nav mesh against building it without.
void BuildAPlot(benchmark::State& state) {
  BenchGame game;
  SceneObject::Create("level")->Add<MainGameScene>();
  auto* builder = Copy(engine::LoadNow<Template>("Assets/Greenhold/level/builder.prefab"))
                      ->GetInChildren<HouseGeneractor>();
  builder->levelConfig = engine::LoadNow<LevelConfig>("Assets/Game/ArtAsset/房间_关卡/Garden/GD_2_1.asset");
  Compare(state, [&] { builder->Init(); }, [&] { builder->InitHouse(); });
}
BENCHMARK(BuildAPlot)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
