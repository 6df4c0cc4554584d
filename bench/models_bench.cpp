#include <nlohmann/json.hpp>

#include "bench.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"

namespace {

// The 16 furniture groups of the first staff house, each in its four styles.
engine::Json AllVariants() {
  engine::Json nodes;
  for (const char* group : {"地板", "墙壁", "沙发", "茶几", "电视柜", "瓷砖地板", "橱柜", "餐桌", "冰箱",
                            "地板", "墙壁", "床", "衣柜", "瓷砖地板", "浴缸", "洗手台"})
    for (int style = 0; style < 4; style++) nodes.push_back({{"model", Concat(group, "/lv", style)}});
  return {{"nodes", nodes}};
}

void Bake(const SceneObject* object) {
  for (const engine::Renderer* renderer : object->GetAllInChildren<engine::Renderer>()) {
    benchmark::DoNotOptimize(renderer->GetMesh()->Data().vertices.data());
    benchmark::DoNotOptimize(renderer->GetMesh()->Coarse().vertices.data());
  }
}

// Compares how long the house takes to load with the vertices of one style, and with those of all four.
void LaunchWithFurniture(benchmark::State& state) {
  const engine::Json house = AllVariants();
  const auto launch = [&](int every) {
    BenchGame game;
    const auto read = engine::ReadTemplate(house, {});
    for (int i = 0; i < read->Root()->ChildCount(); i += every) Bake(read->Root()->Child(i));
  };
  Compare(state, [&] { launch(4); }, [&] { launch(1); });
}
BENCHMARK(LaunchWithFurniture)->Unit(benchmark::kMillisecond);

}  // namespace
