// The garbage of the shipped plots, dropped with many seeds.
#include "../../plot/plot_test.h"
#include "engine/graphics/renderer.h"
#include "state/save/game_data.h"
#include "support/physics_props.h"
#include "support/tables.h"

namespace {

using GarbageScatter = PlotTest;

// Builds two garden layouts with ten seeds each, lets the garbage fall for half a second and
// checks each piece's place, height and distance from the player's start. The seed is set before
// the builder runs, so a failing layout can be repeated from the trace.
TEST_F(GarbageScatter, EveryPieceIsOnTheTerraceWithinReachOfAWorker) {
  SceneCommon::Init();
  Spawn(R"({"components": [{"type": "PlayManager", "enabled": false}]})");
  level->stepType = EnumGameStepType::吸垃圾;
  for (const auto& [day, layout] : {std::pair(2, "1_1"), {17, "2_1"}}) {
    GameData::SetCurrLevel(day);
    builder->levelConfig =
        engine::LoadNow<LevelConfig>(Concat("Assets/Game/ArtAsset/房间_关卡/Garden/GD_", layout, ".asset"));
    for (int seed = 0; seed < 10; ++seed) {
      SCOPED_TRACE(Concat("day ", day, ", seed ", seed));
      Random::Seed(seed);
      builder->Init();
      const Vec3 start = OpenGarden()->playerBornPos;
      RunFor(0.5f);
      const Bounds terrace = InGarden("吸垃圾/paving").Need<engine::Renderer>()->WorldBounds();
      // Half a unit of margin on each side. Raising the centre by 0.6 and the height by 1.2 keeps
      // the bottom at the underside of the terrace and puts the top 1.2 above it.
      const Bounds wanted = Bounds::Around(terrace.Centre() + kUp * 0.6f, terrace.Size() + Vec3(1, 1.2f, 1));
      ASSERT_EQ(InGarden("吸垃圾/garbageContainer").ChildCount(), TableNumber("新关卡表", day, "level_drop"));
      for (const SceneObject* piece : InGarden("吸垃圾/garbageContainer").Children()) {
        const Bounds box = piece->Need<Collider>()->WorldBounds();
        EXPECT_TRUE(wanted.Contains(box.Centre())) << Concat(piece->name, " at ", box.Centre());
        EXPECT_THAT(box.min.y, testing::AllOf(testing::Gt(-0.04f), testing::Lt(0.8f))) << piece->name;
        EXPECT_LT(WayBetween(start, piece->Position()), 30) << piece->name;
      }
    }
  }
}

}  // namespace
