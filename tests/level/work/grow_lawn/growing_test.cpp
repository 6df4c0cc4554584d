// Tests growing grass on the bare ground of day 10.
#include "engine/assets/content.h"
#include "support/lawn_day_test.h"

namespace {

class GrowingTest : public LawnDayTest {
 protected:
  // The level is drawn by stretching the water's height, so the y scale is the filled share of the
  // pack. A hidden water object counts as 0.
  static float WaterShown() {
    const SceneObject* water =
        Player().Object()->NeedInChildren("人物操作工具_水背包")->NeedInChildren("污水");
    return water->IsActive() ? water->LocalScale().y : 0;
  }
  static Vec3 Barrel() { return Step().gardenLogic->currWaterAreaTs->Position(); }
  static int OpenFlowers() {
    return std::ssize(
        Step().gardenLogic->currStepTs->NeedChild("flowers")->GetAllInChildren<engine::Renderer>());
  }
};

TEST_F(GrowingTest, GrassAndFlowersComeWhereTheWaterFalls) {
  ASSERT_TRUE(BeginWork(10));
  ASSERT_EQ(Grid().InteractedCount(), 0) << "nothing may grow during the greeting";
  EXPECT_EQ(OpenFlowers(), 0);
  Put({0, 0, Lawn().min.z - 2.4f}, 0);
  HoldKey("w");
  ASSERT_TRUE(RunUntil([] { return Grid().InteractedCount() > 0; }));
  RunFor(0.08f);
  EXPECT_TRUE(Sounds("种草"));
  EXPECT_GT(Particles("Fx_浇水"), 0);
  EXPECT_EQ(GoldManager::instance->levelGetGold, 0) << "wages must only be paid every five percent";
  RunFor(2.6f);
  ReleaseKey("w");
  Walk("a", 0.8f);
  HoldKey("s");
  RunFor(0.8f);
  KeepPicture("growing");
  ReleaseKey("s");
  RunFor(0.6f);
  EXPECT_FALSE(Sounds("种草"));
  // Compares what is painted on the ground with what the grid has counted; they may differ by 2.5
  // percentage points.
  EXPECT_NEAR(ShareThatLooksDone(), ShareDone(), 0.025f);
  EXPECT_GT(OpenFlowers(), 0);
  // The integer division rounds down to steps of five: at 13 percent, 13 / 5 * 5 gives 10.
  EXPECT_EQ(GoldManager::instance->currAmount, FloorToInt(Step().progress * 100) / 5 * 5);
}

TEST_F(GrowingTest, APackGrowsItsPercentOfTheLawnAndFillsInASecond) {
  ASSERT_TRUE(BeginWork(10));
  // The capacity is a percentage of the lawn, so a capacity of 20 would grow a share of 0.2.
  const float pack = Player().capacity / 100;
  WorkLanesUntil([&] { return ShareDone() >= pack / 2; });
  EXPECT_NEAR(WaterShown(), 0.5f, 0.02f);
  // Half a pack is left at this point. Measured against twice the capacity it fills only a
  // quarter.
  Player().capacity *= 2;
  Frames(2);
  EXPECT_NEAR(WaterShown(), 0.25f, 0.02f) << "the same water must fill less of a larger pack";

  WorkLanesUntil([] { return Hud().emptyTip->IsActive(); });
  Player().capacity /= 2;
  Walk("d", 0.5f);
  KeepPicture("growing_empty");
  // One original pack was grown in all, so doubling the capacity on the way added no water.
  EXPECT_NEAR(ShareDone(), pack, 0.005f);
  EXPECT_EQ(WaterShown(), 0);
  EXPECT_EQ(Step()._v, Barrel());

  Put(Barrel() + Vec3(1.1f, 0, -1), -90);
  RunFor(0.3f);
  KeepPicture("growing_refill");
  RunFor(0.2f);
  // Half a second after arriving the pack is half full, which makes one second for a whole refill.
  EXPECT_NEAR(WaterShown(), 0.5f, 0.06f);
  EXPECT_TRUE(Sounds("补充水分"));
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  RunFor(0.9f);
  EXPECT_EQ(WaterShown(), 1);
  EXPECT_FALSE(Sounds("补充水分"));
  EXPECT_NE(Step()._v, Barrel());
}

TEST_F(GrowingTest, AWorkerWhoRunsDryBesideTheBarrelIsStillRefilled) {
  ASSERT_TRUE(BeginWork(10));
  Walk("s", 0.1f);
  // A tenth of a percent of the lawn, so that the pack runs dry almost at once.
  Player().capacity = 0.1f;
  Put(Lawn().Centre(), 180);
  RunFor(0.1f);
  Put(Barrel() + kForward * 0.2f, 180);
  RunFor(1.2f);
  ASSERT_EQ(WaterShown(), 1);
  // Only the direction changes. The player empties the pack without having left the barrel, so the
  // refill can't depend on walking up to it again.
  Put(Barrel() + kForward * 0.2f, 0);
  ASSERT_TRUE(RunUntil([] { return WaterShown() < 0.1f; }, 0.2f));
  EXPECT_TRUE(RunUntil([] { return WaterShown() == 1; }, 1.2f));
}

TEST_F(GrowingTest, ASecondPieceOfLawnIsNoPartOfTheWork) {
  constexpr char kLawn[] = "Assets/Greenhold/garden/new_lawn.prefab";
  std::string text = engine::ReadContent(kLawn).value();
  const std::string surface = text.substr(text.find(R"({"name": "surface")"));
  // Appends a renamed copy of the surface node to the end of the list. In {"name": "surface" the
  // name begins at offset 10 and has 7 letters; a change to the prefab's layout breaks these
  // searches.
  text.insert(text.rfind("\n  ]"), ", " + surface.substr(0, surface.find(",\n")).replace(10, 7, "another"));
  engine::SetContent(kLawn, text);
  ASSERT_TRUE(BeginWork(10));
  // Marks the first grid alone. The copied piece stays bare, and the work must still reach 100
  // percent.
  Grid().SetAllInteracted();
  EXPECT_TRUE(RunUntil([] { return Step().IsMainBarProgress100(); }, 1)) << Where();
}

}  // namespace
