// Tests the work of day 5: breaking stone plates and carrying their rubble to the can.
#include "level/work/break_ground/step_break_ground.h"

#include "engine/assets/assets.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/particles/particle_emitter.h"
#include "framework/tessel/res.h"
#include "level/roles/back_carrier_manager.h"
#include "level/work/break_ground/src_on_obj_tile_affect_around_tile.h"
#include "support/handwork_test.h"

namespace {

using engine::RigidBody;

class BreakingGround : public HandworkTest {
 protected:
  // If the day can't be entered, the ASSERT fails SetUp and GoogleTest skips the body of the test.
  void SetUp() override { ASSERT_TRUE(Arrive(5)); }

  // The cast to a reference throws if the day's step is of another kind, so a wrong day shows at
  // once.
  static Step_BreakGround& Work() { return dynamic_cast<Step_BreakGround&>(Step()); }
  static BackCarrierManager& Back() { return *Player().Need<BackCarrierManager>(); }

  // Finds the plate nearest to a spot given in the container's coordinates. Broken plates leave
  // waitCleanTiles, so the same spot can give another plate later, and the list must not be empty.
  static SceneObject* PlateAt(float x, float z) {
    const Vec3 place = Container().ToWorld({x, 0, z});
    return std::ranges::min(Work().waitCleanTiles, {},
                            [&](const SceneObject* plate) { return Distance(plate->Position(), place); });
  }
  // A plate that no blow has reached is kinematic; one that was shaken is left to the physics.
  static int CountShaken() {
    return std::ranges::count_if(Work().waitCleanTiles, [](const SceneObject* plate) {
      return !plate->Need<RigidBody>()->IsKinematic();
    });
  }
};

TEST_F(BreakingGround, ThePlateUnderTheChiselBreaksAtOnceAndLandsSmallOnTheBack) {
  const Ref<SceneObject> plate = PlateAt(-0.5f, 3.8f);
  const engine::SharedMesh whole = plate->Need<engine::Renderer>()->GetMesh();
  // Starts out of reach. The plate must break while the player walks towards it, when less than
  // 1.3 remains between them.
  StandAt(plate->Position() - kForward * 1.6f);
  HoldKey("w");
  ASSERT_TRUE(RunUntil([] { return Work().collectCount > 0; }, 1));
  EXPECT_LT(plate->Position().z - Player().Object()->Position().z, 1.3f);
  Frames(4);
  // Breaking exchanges the mesh, so the plate is seen in pieces before it lands on the back.
  EXPECT_NE(plate->Need<engine::Renderer>()->GetMesh(), whole);
  EXPECT_TRUE(Sounds("破碎地面"));
  EXPECT_GT(Hud().MainBarProgress(), 0);
  EXPECT_GT(Container().NeedChild("dust/chips")->Need<engine::ParticleEmitter>()->LiveCount(), 0);
  ReleaseKey("w");
  RunFor(0.5f);
  EXPECT_FALSE(Sounds("破碎地面"));

  const int broken = Work().collectCount;
  // A plate that is already broken must not be counted or loaded a second time.
  Work().CleanTile(plate, &Player());
  RunFor(1);
  EXPECT_EQ(Work().collectCount, broken);
  EXPECT_EQ(Back().CollectedCrashTilesCount(), broken);
  EXPECT_LT(plate->Need<engine::Renderer>()->WorldBounds().Size().x, 0.75f);
}

TEST_F(BreakingGround, ABlowIsFeltAsManyPlatesAwayAsIsTuned) {
  // `hops` is how many rings of plates around the broken one should shake. Part of the second ring may stay
  // still, because a plate of the first ring shakes no others once its neighbour has hit it.
  for (const auto& [x, hops, least, most] :
       {std::tuple(-5.5f, 0, 0, 0), {-3.5f, 1, 8, 8}, {2.5f, 2, 14, 24}}) {
    // Takes the difference, because plates shaken by earlier blows may still be loose. One ring
    // around a plate has 8 plates and the second has 16, so two hops reach 24 at most; the 14
    // allow for still plates in the second ring.
    const int before = CountShaken();
    SceneObject* plate = PlateAt(x, 7.8f);
    plate->Need<SrcOnObj_TileAffectAroundTile>()->SetAffectNum(hops);
    Work().CleanTile(plate, &Player());
    // Gives the plates time to come to rest, since the checks after the loop expect them to lie on
    // the ground and sleep.
    RunFor(1.5f);
    EXPECT_THAT(CountShaken() - before, testing::AllOf(testing::Ge(least), testing::Le(most))) << hops;
  }
  EXPECT_EQ(Work().collectCount, 3);
  for (const SceneObject* plate : Work().waitCleanTiles) {
    EXPECT_NEAR(plate->Need<Collider>()->WorldBounds().min.y, 0, 0.01f);
    EXPECT_TRUE(plate->Need<RigidBody>()->IsSleeping());
  }
}

TEST_F(BreakingGround, RubbleThatDoesNotFitOnAFullBackWaitsWhereItBroke) {
  // Clears three lanes beside each other, which yields far more rubble than the back can hold.
  for (const float x : {-3.f, -1.f, 1.f}) {
    StandAt(Container().ToWorld({x, 0, 2.4f}));
    Walk("w", 4);
  }
  RunFor(1);
  const int most = FloorToInt(Player().capacity);
  EXPECT_EQ(Back().CollectedCrashTilesCount(), most);
  // No piece may get lost: whatever was broken and isn't on the back must be waiting on the
  // ground.
  ASSERT_EQ(std::ssize(Work().WaitCollectedItems), Work().collectCount - most);
  ASSERT_GT(Work().WaitCollectedItems.size(), 20u);
  for (const SceneObject* rubble : Work().WaitCollectedItems)
    EXPECT_TRUE(
        Bounds::Around({-1, 0, 7.8f}, {5.1f, 0.1f, 8.1f}).Contains(Container().ToLocal(rubble->Position())));

  Work().RecoverGoods(&Player(), false);
  Frames();
  // Progress counts breaking and handing in alike. With 108 broken and 108 handed in, (108 + 108)
  // / 108 / 2 gives 1; with 40 broken and 10 handed in it is about 0.23.
  EXPECT_FLOAT_EQ(Work().progress, (Work().collectCount + Player().capacity) / 108 / 2);
  // The back has been emptied by now, so standing beside the waiting rubble must load it.
  StandAt(Work().WaitCollectedItems[0]->Position());
  EXPECT_GT(Back().CollectedCrashTilesCount(), 0);
}

TEST_F(BreakingGround, AtTheCanTheLastPlateIsThrownToo) {
  // Makes room for everything, so that no plate stays on the ground and progress can reach 1 from
  // this one place.
  Player().capacity = Goods();
  StandAt(Step().gardenLogic->currGabageBarrelAreaTs->NeedChild("触发区域")->Position());
  while (!Work().waitCleanTiles.empty()) Work().CleanTile(Work().waitCleanTiles.back(), &Player());
  EXPECT_TRUE(RunUntil([] { return Step().progress == 1; }, 5));
}

TEST_F(BreakingGround, TheCartBreaksTooAndACrashedPlateStaysAsRubble) {
  SceneObject* plate = PlateAt(5.5f, 11.8f);
  // Crashes a plate far from the cart's lane by itself, without CleanTile, so the cart can't be
  // what changes it. It must end with its first child shown and without a rigid body.
  Work().StartRoutine(Work().Crash(plate));
  MountCart();
  StandAt(Container().ToWorld({0, 0, 1}));
  Walk("w", 1.5f);
  EXPECT_GT(Back().CollectedCrashTilesCount(), 0);
  EXPECT_TRUE(plate->Child(0)->IsActive() && !plate->Get<RigidBody>());
}

TEST_F(BreakingGround, InARoomTheCanStandsLeftOfTheDoorBesideItsTrigger) {
  const Src_LevelNode& room = *AddRoomWithDoorAt({3, 0, 5});
  // Both prefabs have to be in Res::objDic before InitConfTools sets up the can and its trigger.
  for (const char* address : {"Assets/Game/ArtAsset/室外道具/室外道具_垃圾桶.prefab",
                              "Assets/Game/ArtAsset/触发区域/通用道具触发区域.prefab"}) {
    (*Res::objDic)[address] = engine::LoadNow<Template>(address);
  }
  Work().InitConfTools();
  const Bounds trigger = engine::FindInScene("CollectTrigger")->Need<Collider>()->WorldBounds();
  // The door stands at x = 3 and z = 5, so the trigger ends 2 to the left of it and 0.5 before it.
  // The can follows 0.53 beyond the trigger's other side.
  EXPECT_NEAR(trigger.max.x, 1, 0.01f);
  EXPECT_NEAR(trigger.max.z, 4.5f, 0.01f);
  EXPECT_NEAR(room.TrashCanRecyclePos->Position().x, trigger.min.x - 0.53f, 0.05f);
}

using OldPlates = HandworkTest;

TEST_F(OldPlates, ThePartyClearsThemToTheLastWithAnySeed) {
  for (int seed = 0; seed < 2; ++seed) {
    Relaunch();
    // Seeded after the relaunch and before the day opens, so that the day's own random choices
    // depend on the seed too.
    Random::Seed(seed);
    ASSERT_TRUE(OpenDay(5, Party::Everybody));
    LetHimWork();
    EXPECT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
  }
}

TEST_F(OldPlates, TheyAreWholeUntilTheirDayAndGoneAfterIt) {
  ASSERT_TRUE(OpenDay(6));
  const SceneObject& plates = *Step().gardenLogic->GardenContainerTs()->NeedChild("破碎地面");
  EXPECT_FALSE(plates.IsActive());

  // Makes the breaking of plates work that is still to come. The floor must then be drawn by a
  // single renderer, as one slab of 12 by 9, and not as separate plates.
  MainGameScene::instance->curHouseWaitStep = {EnumGameStepType::破碎地面};
  Step().gardenLogic->InitWaitStep();
  ASSERT_EQ(plates.GetAllInChildren<engine::Renderer>().size(), 1u);
  EXPECT_AT(Flat(plates.NeedInChildren<Collider>()->WorldBounds().Size()), {12, 0, 9}, 0.1f);
}

}  // namespace
