// The plots of all days in the level table.
#include <iostream>

#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderer.h"
#include "engine/host/display.h"
#include "engine/host/screen.h"
#include "engine/physics/physics.h"
#include "level/work/crash_tile_fragment.h"
#include "plot_test.h"
#include "state/tables/new_config.h"
#include "state/tables/tables.h"
#include "support/frame_budget.h"
#include "support/level_test.h"

namespace {

class ShippedPlots : public PlotTest {
 protected:
  // Builds the plot of one row of the level table. The step is set first, because the builder and
  // the garden are both started for it. An unknown step name throws here instead of building some
  // other day.
  const Src_GardenLogic& BuildDay(const 新关卡表_Entity& day) {
    level->stepType = engine::ParseEnum<EnumGameStepType>(day.step).value();
    builder->levelConfig = engine::LoadNow<LevelConfig>(
        Concat("Assets/Game/ArtAsset/房间_关卡/Garden/GD_", day.level_name, ".asset"));
    builder->Init();
    const Src_GardenLogic* garden = OpenGarden();
    Frames(5);  // until the can has been cut out of the nav mesh
    return *garden;
  }

  // Takes the first child of the current step's node as the surface to work on.
  static Bounds SurfaceOf(const Src_GardenLogic& garden) {
    return garden.currStepTs->Child(0)->Need<engine::Renderer>()->WorldBounds();
  }
};

TEST_F(ShippedPlots, LeadFromThePlayerToTheOwnerTheCanAndAllOfTheLawn) {
  for (const 新关卡表_Entity& day : NewConfig::data_Level().Level) {
    if (day.step != "割草_草坪") continue;
    SCOPED_TRACE(day.level_name);
    const Src_GardenLogic& garden = BuildDay(day);
    const Vec3 player = garden.playerBornPos;
    const Bounds lawn = SurfaceOf(garden);
    EXPECT_TRUE(garden.houseMasterTemplate);
    EXPECT_NEAR(WayBetween(player, garden.houseMasterBornPos), 3, 0.5);

    const Vec3 dump = garden.currGabageBarrelAreaTs->Position();
    // Besides the can, the targets are the middle of the lawn and its four corners; min and max
    // give only two of them.
    for (const Vec3 target : {dump, lawn.Centre(), lawn.min, lawn.max, Vec3(lawn.min.x, 0, lawn.max.z),
                              Vec3(lawn.max.x, 0, lawn.min.z)}) {
      // Allowing 1 more than the straight line rules out detours around obstacles, and an infinite
      // length fails as well.
      EXPECT_LT(WayBetween(player, target), Distance(player, target) + 1) << target.x << ", " << target.z;
      EXPECT_GT(Length(Flat(target)), 0.5);  // the game takes the origin for "no target"
    }
    const Collider* trigger = garden.currGabageBarrelAreaTs->NeedChild("触发区域")->Get<Collider>();
    // A collider returns the point itself when it lies inside, so this proves that a player at the
    // spot touches the trigger.
    EXPECT_EQ(trigger->ClosestPoint(dump), dump);
    EXPECT_EQ(WayBetween(player, garden.currGabageBarrelObjTs->Position()), INFINITY);

    std::vector<Collider*> onLawn;
    // Over a flat lawn the box reaches from 0.2 to 1.8 above it, which leaves out the ground but
    // catches what a walking player would bump into.
    engine::Physics::OverlapBox(lawn.Centre() + kUp, lawn.Extents() + kUp * 0.8f, kNoRotation, onLawn);
    for (const Collider* collider : onLawn) EXPECT_TRUE(collider->IsTrigger()) << collider->Object()->Path();

    // Fences close the drive at both ends, so that nobody walks through the decoration behind them.
    EXPECT_EQ(WayBetween(player, {builder->levelConfig->groundSize.x / 2 + 4, 0, 1}), INFINITY);
  }
}

TEST_F(ShippedPlots, HaveRoomsThatAreEnteredByTheDoorAlone) {
  for (const 新关卡表_Entity& day : NewConfig::data_Level().Level) {
    if (day.step != "铲地板") continue;
    SCOPED_TRACE(day.level_name);
    const Vec3 player = BuildDay(day).playerBornPos;
    // This is the back right corner of the ground, moved in by 0.5.
    const Vec3 corner = builder->levelConfig->groundSize / 2.f - Vec3(0.5f, 0, 0.5f);
    EXPECT_LT(WayBetween(player, corner), Distance(player, corner) + 1);
    // The target is 2 further back, beyond the wall. Going around means walking the room's length
    // to the front and again outside, each about twice corner.z: with a depth of 25, corner.z is
    // 12 and the limit 48. No path at all passes too.
    EXPECT_GT(WayBetween(corner, corner + kForward * 2.f), 4 * corner.z)
        << "a path leads through the back wall";
    EXPECT_EQ(builder->cleanTileParentTrans[0]->GetAllInChildren<CrashTileFragment>(true).size(),
              day.level_drop);
  }
}

TEST_F(ShippedPlots, FillEveryViewAndLeaveRoomInTheBudgetForThePeople) {
  const bool kept = PicturesAreKept();
  // Both sizes have the same 9:16 shape, so the same things are in view; the small one just has
  // fewer pixels to check.
  engine::Screen::SetSize(kept ? 405 : 135, kept ? 720 : 240);
  SceneObject* camera =
      Spawn(R"({"tag": "MainCamera", "turn": [45, 0, 0], "components": [{"type": "Camera"}]})");
  // Black makes gaps countable: where nothing is drawn, green stays at 0.
  camera->Need<engine::Camera>()->background = Color{0, 0, 0, 1};

  for (const 新关卡表_Entity& day : NewConfig::data_Level().Level) {
    if (day.step != "割草_草坪") continue;
    const Src_GardenLogic& garden = BuildDay(day);
    const Bounds lawn = SurfaceOf(garden);
    const Vec3 fence = builder->levelConfig->groundSize / 2.f + 1.2f;
    const std::pair<const char*, Vec3> views[] = {
        {"0_spawn", garden.playerBornPos},
        {"1_can", garden.currGabageBarrelAreaTs->Position()},
        {"2_lawn", lawn.Centre()},
        {"3_lawn_left", {lawn.min.x, 0, lawn.max.z}},
        {"4_lawn_right", lawn.max},
        {"5_house", {0, 0, fence.z - 3}},
        {"6_back_corner", {fence.x, 0, fence.z}},
        {"7_gate", {0, 0, -fence.z - 3}},
        {"8_drive_end", {-fence.x, 0, -fence.z - 4.5f}},
    };
    for (const auto& [name, player] : views) {
      const std::string view = Concat(day.level_name, "_", name);
      // Looking down at 45 degrees from a height of 14, the camera aims at a point 14 ahead of
      // itself, which is 2.4 beyond the player.
      camera->SetPosition(Flat(player) + Vec3(0, 14, -11.6f));
      const engine::Screenshot picture = engine::Display::TakeScreenshot();
      // A picture without pixels would have no empty ones either and pass the check below.
      ASSERT_FALSE(picture.pixels.empty());
      const engine::FrameStats cost = engine::Graphics::LastFrame();
      EXPECT_LE(cost.drawCalls, 36) << view;
      EXPECT_LE(cost.vertices, kAnyFrame.vertices) << view;

      int empty = 0;
      // Pixels have four channels, and green is the second. Anything drawn must therefore have at
      // least 8 of green to count as filled.
      for (size_t green = 1; green < picture.pixels.size(); green += 4) {
        if (picture.pixels[green] < 8) ++empty;
      }
      EXPECT_EQ(empty, 0) << view;
      if (!kept) continue;
      KeepPicture(view);
      std::cout << view << ": " << cost.drawCalls << " draw calls, " << cost.vertices << " vertices\n";
    }
  }
}

using FirstPlot = LevelTest;

// Tests the plot with the densest lawn, from the can, where most of it is in view.
TEST_F(FirstPlot, IsDrawnWithinTheBudgetWithPeopleAndInterface) {
  engine::Screen::SetSize(54, 96);
  ASSERT_TRUE(EnterLevel());
  ASSERT_TRUE(HearGreeting());
  Player().Object()->SetPosition(Level().gardenLogic->currGabageBarrelAreaTs->Position());
  RunFor(1.5f);
  engine::Display::TakeScreenshot();  // draws the new icons, so that the next screenshot doesn't have to
  engine::Display::TakeScreenshot();
  // The statistics belong to the second screenshot, so the cost of drawing the icons isn't
  // included.
  const engine::FrameStats cost = engine::Graphics::LastFrame();
  std::cout << cost.drawCalls << " draw calls, " << cost.vertices << " vertices\n";
  EXPECT_LE(cost.drawCalls, kMowingFrame.drawCalls);
  EXPECT_LE(cost.vertices, kMowingFrame.vertices);
}

}  // namespace
