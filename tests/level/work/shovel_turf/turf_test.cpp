// Tests removing the old turf of day 9.
#include "level/roles/role_markers.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/shovel_turf/step_shovel_grass_land.h"
#include "level/work/shovel_turf/turf_bag.h"
#include "support/lawn_day_test.h"

namespace {

// Fixture for the turf tests, with access to the player's bag and to what can be seen of it on his
// back and at the cutter.
class TurfTest : public LawnDayTest {
 protected:
  static TurfBag& Bag() { return *Player().Need<TurfBag>(); }
  // Counts only the children that are switched on, because the pieces exist on his back even when
  // the bag is empty.
  static int PiecesOnTheBack() {
    return std::ranges::count_if(Player().Object()->NeedInChildren("草皮")->Children(),
                                 &SceneObject::IsActiveSelf);
  }
  // Finds the roll by its place at the cutter. Comparing it with a roll kept earlier shows whether
  // it is still the same one.
  static SceneObject* GrowingRoll() { return Player().Object()->NeedInChildren("铲草位置")->Child(0); }
};

TEST_F(TurfTest, TheCutterBitesAtOnceAndRollsUpWhatItLifts) {
  ASSERT_TRUE(BeginWork(9));
  ASSERT_EQ(Grid().InteractedCount(), 0) << "nothing may be cut during the greeting";
  // Starts in front of the lawn's near edge, facing it, so that the first cut comes from walking.
  Put({0, 0, Lawn().min.z - 2.2f}, 0);
  HoldKey("w");
  ASSERT_TRUE(RunUntil([] { return Grid().InteractedCount() > 0; }));
  RunFor(0.08f);
  EXPECT_TRUE(Sounds("铲草皮"));
  EXPECT_GT(Particles("粒子内容"), 0);
  EXPECT_EQ(PiecesOnTheBack(), 1);
  const auto& crumbs = *Player().Object()->NeedInChildren("粒子内容")->Need<engine::ParticleEmitter>();
  EXPECT_NEAR(crumbs.size.y, 0.14f, 0.001f) << "the crumbs' size must follow the width of the cut";
  RunFor(1.5f);
  ReleaseKey("w");
  HoldKey("d");
  RunFor(0.8f);
  KeepPicture("turf_rolling");
  // The reference turns false once the roll is destroyed, which the end of this test relies on.
  const Ref<SceneObject> roll = GrowingRoll();
  ASSERT_TRUE(roll);
  const float grown = roll->LocalScale().x;
  // The key stays down while game time stands still for 200 frames. The scale must be back at 1
  // before the test goes on, or nothing would move any more.
  Time::SetScale(0);
  Frames(200);
  Time::SetScale(1);
  EXPECT_TRUE(roll == GrowingRoll() && roll->LocalScale().x == grown)
      << "the roll must not grow behind an advert";
  ReleaseKey("d");
  EXPECT_NEAR(ShareThatLooksDone(), ShareDone(), 0.01f);

  // Together with the wait below, this puts the drop between 0.3 and 0.8 after the key is
  // released.
  RunFor(0.3f);
  const float size = roll->LocalScale().x;
  EXPECT_THAT(Step().WaitCollectedItems, IsEmpty()) << "a short stop must drop nothing";
  RunFor(0.5f);
  EXPECT_THAT(Step().WaitCollectedItems, ElementsAre(roll));
  // The size at the cutter was a local scale, but the dropped roll is measured in the world, so it
  // must not change size when it is let go.
  EXPECT_NEAR(roll->WorldScale().x, size, 0.001f);
  EXPECT_FALSE(Sounds("铲草皮"));
  RunFor(1.5f);
  EXPECT_FALSE(roll) << "the roll must have gone into the bag";
}

TEST_F(TurfTest, AFullBagStopsTheCutterAndIsPaidForOnceAtTheCan) {
  ASSERT_TRUE(BeginWork(9));
  WorkLanesUntil([] { return Bag().isBagFull(); });
  const float lifted = ShareDone();
  // The capacity is in percent of the lawn: with 20, a full bag holds a share of 0.2.
  EXPECT_NEAR(lifted, Player().capacity / 100, 0.005f);
  Walk("d", 0.6f);
  KeepPicture("turf_full");
  // He has walked on with a full bag, and not a single further cell may be cut.
  EXPECT_EQ(ShareDone(), lifted);
  EXPECT_EQ(PiecesOnTheBack(), 6);
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  const Vec3 can = Step().gardenLogic->currGabageBarrelAreaTs->Position();
  EXPECT_EQ(Step()._v, can);

  // Changes the capacity directly and not through an upgrade, so the bag has to notice it by
  // itself within two frames. It is then put back for the sums below.
  Player().capacity *= 2;
  Frames(2);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo()) << "a larger bag must have room at once";
  EXPECT_LT(PiecesOnTheBack(), 6);
  Player().capacity /= 2;

  // Must be read before the throw, which empties the bag.
  const float inBag = Bag().bagPercent();
  Put(can + Vec3(2.5f, 0, -1.2f), -90);
  HoldKey("a");
  EXPECT_TRUE(RunUntil([] { return Sounds("钞票增加"); }, 0.4f));
  ReleaseKey("a");
  RunFor(0.3f);
  KeepPicture("turf_throw");
  Put(can - kForward * 0.2f, 180);  // until now only the cutter was in the can's ring, not the player
  RunFor(1);
  // With 0.1 in the bag, 0.1 / 0.98 is about 0.102, so this half of the progress rises by 0.051
  // and 10 percent of the pay is due. Entering the ring a second time must not add to either.
  EXPECT_NEAR(Step().progressPart2, inBag / 0.98f / 2, 1e-5f);
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay() * ToInt(inBag / 0.98f * 100) / 100);
  EXPECT_EQ(PiecesOnTheBack(), 0);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  EXPECT_EQ(Step()._v, kZero) << "the arrow must not lead back to the can";
  RunFor(5);
  EXPECT_LT(Distance(Step()._v, Player().Object()->Position()), 4)
      << "the arrow must lead an idle player to the turf";
}

TEST_F(TurfTest, TheLastTurfIsThrownTooIfItIsLiftedFromTheCansRing) {
  ASSERT_TRUE(BeginWork(9));
  // Stands within the can's trigger area before anything is cut, so he won't enter it with turf in
  // the bag.
  Put(Step().gardenLogic->currGabageBarrelAreaTs->NeedChild("触发区域")->Position(), 0);
  Frames(3);
  HoldKey("w");
  ASSERT_TRUE(RunUntil([] { return Bag().Cells() > 0; }, 1));
  ReleaseKey("w");
  // Leaves no turf to cut. The bag must then be emptied although the player neither leaves the
  // ring nor comes back.
  Grid().SetAllInteracted();
  EXPECT_TRUE(RunUntil([] { return Bag().Cells() == 0; }, 3));
}

TEST_F(TurfTest, ADogDigsOnlyWhereItStopsAndKeepsItsRollAndAllBagsComeToTheCan) {
  ASSERT_TRUE(BeginWork(9, Party::Everybody));
  TakeTheStick();
  Src_PlayerControl& dog = *Player().listEmployee.back();
  const TurfBag& bag = *dog.Need<TurfBag>();
  float stood = 0;
  ASSERT_TRUE(WorkUntil([&] {
    // Time since the dog last moved; any movement sets it back to 0.
    stood = dog.isMoving() ? 0 : stood + kFrame;
    return bag.Cells() > 0;
  }));
  EXPECT_GT(stood, 0.95f);
  // Limits the first bite to a small patch: the right side is about 0.45, so the bag may hold no
  // more than about 0.003 of the lawn. A dog that cut while walking would exceed it.
  EXPECT_LE(bag.bagPercent() * 13 * 11, 0.9f * 0.45f * 1.1f);

  const auto isDogs = [&](const SceneObject* roll) { return roll->Need<ShovelOwner>()->role == &dog; };
  ASSERT_TRUE(WorkUntil([&] { return std::ranges::any_of(Step().WaitCollectedItems, isDogs); }, 1));
  // Offers the dog's roll to the player as collector. It must stay on the ground, since a roll
  // belongs to the one who cut it.
  Step().CollectSceneObject(*std::ranges::find_if(Step().WaitCollectedItems, isDogs), &Player());
  EXPECT_TRUE(std::ranges::any_of(Step().WaitCollectedItems, isDogs));
  EXPECT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
}

}  // namespace
