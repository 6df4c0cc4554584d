// Tests the work of day 14: breaking up an old tiled floor and carrying its fragments to the can outside.
#include "level/work/clear_old_floor/step_clean_old_and_collect.h"

#include "engine/graphics/renderer.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/rigid_body.h"
#include "level/roles/back_carrier_manager.h"
#include "support/handwork_test.h"

namespace {

// Breaks tiles with the shovel or by direct calls, lets the fragments settle, and follows them
// onto the player's back and out to the can. A tile leaves waitCleanTiles when it is struck, and
// its fragments turn up in WaitCollectedItems, which Gather empties from the back. Progress rises
// when a fragment is picked up inside, while gold comes only from the throw outside. CrackAll has
// to run before Gather, since there is nothing to gather until tiles are broken.
class OldFloor : public HandworkTest {
 protected:
  static Step_CleanOldAndCollect& Work() { return dynamic_cast<Step_CleanOldAndCollect&>(Step()); }
  static BackCarrierManager& Back() { return *Player().Need<BackCarrierManager>(); }

  // The loop ends only because CleanTile takes the tile out of the list at once. The three seconds
  // afterwards let the fragments come to rest.
  void CrackAll() {
    StandAt(Step().doorPosition - kForward * 0.6f);  // where there is nothing to pick up
    while (!Work().waitCleanTiles.empty()) Work().CleanTile(Work().waitCleanTiles.back(), &Player());
    RunFor(3);
  }
  // The list must not run empty, since back() needs an element. Pieces that are refused stay in
  // it, so asking for more than he can carry is allowed.
  static void Gather(int count) {
    for (int i = 0; i < count; ++i) Work().CollectSceneObject(Work().WaitCollectedItems.back(), &Player());
  }
  // A dot product above 0.9 lets the arrow be off by about 25 degrees; a hidden arrow never
  // counts.
  static bool ArrowPointsAt(Vec3 place) {
    const SceneObject& arrow = *Player().ArrowTrans;
    return arrow.IsActive() &&
           glm::dot(arrow.Forward(), Normalise(place - Player().Object()->Position())) > 0.9f;
  }
};

TEST_F(OldFloor, ATileAnswersTheShovelAtOnceAndShattersWhenItComesDown) {
  ASSERT_TRUE(Arrive(14));
  const std::vector<Ref<SceneObject>> before = Work().waitCleanTiles;
  StandAt(Step().doorPosition + Vec3(0.5f, 0, -1.5f));
  HoldKey("w");
  ASSERT_TRUE(RunUntil([&] { return Work().waitCleanTiles.size() < before.size(); }, 1));
  // The first place where the lists differ holds the struck tile: with A, B, C before and A, C
  // now, it is B. If the last tile went, the shorter list ends there and the result is still
  // right.
  const Ref<SceneObject> tile = *std::ranges::mismatch(before, Work().waitCleanTiles).in1;
  Frames(4);
  EXPECT_GT(tile->Position().y, 0.1f);
  EXPECT_TRUE(Sounds("铲草皮"));
  EXPECT_GT(Container().NeedChild("dust/chips")->Need<engine::ParticleEmitter>()->LiveCount(), 0);
  // While the tile is in the air its fragments must stay hidden; they replace it when it comes
  // down.
  EXPECT_FALSE(tile->NeedChild(0)->IsActive());

  RunFor(1.5f);
  KeepPicture("old_floor_lane");
  ReleaseKey("w");
  Work().CleanTile(tile, &Player());  // a second call must have no effect
  RunFor(1);
  EXPECT_FALSE(Sounds("铲草皮"));
  EXPECT_FALSE(tile->Need<engine::Renderer>()->IsEnabled());
  EXPECT_TRUE(tile->NeedChild(0)->IsActive());
  EXPECT_GT(Step().progress, 0);
}

TEST_F(OldFloor, TilesOfAnyShapeLieJointByJoint) {
  for (const int day : {14, 30}) {
    if (day > 14) Relaunch();
    ASSERT_TRUE(Arrive(day));
    const auto& tiles = Work().waitCleanTiles;
    for (const int axis : {0, 2}) {
      float cell = std::numeric_limits<float>::infinity();
      for (const SceneObject* tile : tiles) {
        const float apart = std::abs((tile->Position() - tiles[0]->Position())[axis]);
        // Tiles of the same row are almost 0 apart on this axis and would spoil the minimum, so
        // only distances above 0.5 count as a cell.
        if (apart > 0.5f) cell = std::min(cell, apart);
      }
      for (const SceneObject* tile : tiles) {
        const Vec3 size = tile->Need<engine::Renderer>()->WorldBounds().Size();
        // A tile fills 96.5 % of its cell on both axes: with cells 1 wide, a joint of 0.035
        // remains.
        EXPECT_NEAR(size[axis] / cell, 0.965f, 0.01f) << day << " " << axis;
      }
    }
  }
}

TEST_F(OldFloor, AllFragmentsLieStillInsideTheRoom) {
  ASSERT_TRUE(Arrive(30));
  const int allocations = CountAllocations([&] { CrackAll(); });
  ASSERT_EQ(Work().WaitCollectedItems.size(), Goods());
  EXPECT_LT(allocations / Goods(), 400) << "a fragment keeps its shape as it tumbles";
  for (const SceneObject* fragment : Work().WaitCollectedItems) {
    EXPECT_FALSE(Step().levelNode->IsObjectOutRoom(fragment->Position()));
    EXPECT_TRUE(fragment->Need<engine::RigidBody>()->IsKinematic()) << Concat(fragment->Position());
  }
}

TEST_F(OldFloor, PiecesCountWhenPickedUpInsideAndPayWhenThrownOutside) {
  ASSERT_TRUE(Arrive(14));
  Walk("a", 0.1f);
  StandAt(Step().doorPosition - kForward * 2.5f);
  EXPECT_TRUE(RunUntil([] { return ArrowPointsAt(Step().doorPosition); }, 3));
  CrackAll();
  // CrackAll has left him outside the door, where a fragment must not be taken.
  Gather(1);
  EXPECT_EQ(Back().CollectedCrashTilesCount(), 0);

  StandAt({2, 0, 0});
  // More than he can carry, so the count must stop at his capacity.
  Gather(60);
  const int most = FloorToInt(Player().capacity);
  const float progress = ShareOf(most, Goods());
  EXPECT_EQ(Back().CollectedCrashTilesCount(), most);
  EXPECT_EQ(Step().progress, progress);
  EXPECT_EQ(GoldManager::instance->levelGetGold, 0);
  RunFor(1);
  KeepPicture("old_floor_full");
  EXPECT_TRUE(ArrowPointsAt(Step().doorPosition - kForward));

  StandAt(Step().doorPosition - kForward * 1.5f);
  RunFor(0.6f);
  EXPECT_TRUE(Player().ArrowTargetTrans->IsActive());
  Walk("a", 0.8f);
  KeepPicture("old_floor_throw");
  EXPECT_EQ(GoldManager::instance->levelGetGold, Pay() * most / Goods());
  // The throw pays but must not count the same pieces a second time.
  EXPECT_EQ(Step().progress, progress);
  EXPECT_EQ(Step().countForProgress, Goods() - most);
}

TEST_F(OldFloor, TheCartLiftsAndGathersToo) {
  ASSERT_TRUE(Arrive(14));
  MountCart();
  StandAt(Step().doorPosition - kForward * 2.f);
  Walk("w", 3);
  Walk("s", 1.5f);
  EXPECT_GT(Back().CollectedCrashTilesCount(), 5);
}

TEST_F(OldFloor, TheShovelsOfHigherRanksAreWider) {
  // Each rank must leave fewer tiles than the one before; 81 is the bound for the first.
  size_t maxLeft = 81;
  for (const int level : {1, 11}) {
    SCOPED_TRACE(level);
    if (level > 1) Relaunch();
    // The levels are added in the callback given to Arrive, none for level 1 and ten for level 11.
    ASSERT_TRUE(Arrive(14, [&] { GameData::AddToolLevelById(EToolsType::铲子, level - 1); }));
    StandAt(Step().doorPosition + Vec3(0.1f, 0, -1.5f));
    Walk("w", 2);
    EXPECT_LT(Work().waitCleanTiles.size(), maxLeft);
    maxLeft = Work().waitCleanTiles.size();
  }
}

}  // namespace
