/*
 * Drives characters through simulated frames and compares their positions with worked-out
 * distances. A Walker hands either a stick direction or the steering of a planner to its mover in
 * each frame, and the mover applies it in the next physics step. The expected values rest on steps
 * of 0.02 seconds, a walking speed of 2 units per second and a gap of 0.01 between feet and
 * ground. The mover tests cover ground, turning, falling and drawing, and the planner tests cover
 * paths, obstacles and the switches that hold a walker back.
 */
#include "characters/change_room.h"
#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/mesh/mesh.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/drawn_place.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using engine::MeshCollider;

// Moves like a character at home: each frame it follows its stick or, if it has a planner, the planned path.
struct Walker : Component {
  void OnFrame() override {
    if (!planner) {
      mover->SetDirection(stick, 1);
      return;
    }
    // The target is sent again in every frame, so the planner has to cope with repeated requests
    // for the same spot.
    if (target) planner->GoToTargetPosition(*target);
    planner->Steer(mover);
  }
  Vec3 At() const { return Object()->Position(); }

  Ref<StaffMoveController> mover;
  Ref<StaffAIBase> planner;
  Vec3 stick{};
  std::optional<Vec3> target;
};

// Without a planner the walker obeys its stick, which starts at zero.
Walker* MakeWalker(Vec3 at, bool withPlanner = false) {
  Walker* walker = Character("walker", at)->Add<Walker>();
  if (withPlanner) walker->planner = walker->Add<StaffAIBase>();
  walker->mover = walker->Add<StaffMoveController>();
  return walker;
}

using MoverTest = GameTestBase;

TEST_F(MoverTest, StandsStillOnEveryKindOfGround) {
  const auto plate = [] { Box("plate", {0, 0.003f, 0}, {30, 0.006f, 30}); };
  const auto mesh = [](engine::SharedMesh shape, float y, bool convex) {
    SceneObject* floor = Node("floor", {0, y, 0});
    floor->SetLocalScale({30, 1, 30});
    floor->Add<MeshCollider>()->SetMesh(shape);
    floor->Need<MeshCollider>()->SetConvex(convex);
  };
  // The last value is the height at which the ground is expected to carry the walker. Where plate
  // and slab overlap, with tops only 0.006 apart, the one that was laid first counts.
  const std::tuple<const char*, std::function<void()>, float> grounds[] = {
      {"slab", [] { Slab(); }, 0},
      {"plate, then slab", [&] { plate(), Slab(); }, 0.006f},
      {"slab, then plate", [&] { Slab(), plate(); }, 0},
      {"origin above its top", [] { Box("floor", {0, 0.3f, 0}, {30, 1, 30})->SetCentre({0, -0.8f, 0}); }, 0},
      {"hull", [&] { mesh(engine::CubeMesh(), -0.5f, true); }, 0},
      {"plane", [&] { mesh(engine::PlaneMesh({1, 1}), 0, false); }, 0},
  };
  for (const auto& [name, lay, top] : grounds) {
    SCOPED_TRACE(name);
    Relaunch();
    lay();
    // The parent is shifted and turned, so a mover that mixed up local and world positions would
    // drift or land elsewhere.
    SceneObject* house = Node("house", {3, 0.7f, -2});
    house->SetLocalEuler({0, 33, 0});
    Walker* walker = MakeWalker({11.3f, 0.5f, -7.7f});
    walker->Object()->SetParent(house);
    RunFor(1);
    EXPECT_NEAR(walker->At().y, top + 0.01f, 1e-3f);
    // These 300 frames are 5 seconds. They also fall between physics steps, which 1/60 of a second
    // doesn't divide evenly.
    for (int frame = 0; frame < 300; ++frame) {
      const Vec3 before = walker->At();
      Frames(1, 1 / 60.f);
      ASSERT_LT(Distance(before, walker->At()), 1e-5f) << frame;
    }
  }
}

TEST_F(MoverTest, WalksEquallyFarAtEveryFrameRate) {
  for (const int rate : {60, 30, 24, 144}) {
    Relaunch();
    Slab();
    Walker* walker = MakeWalker(kZero);
    walker->stick = kRight;
    // As many frames as the rate make one second, hence 2 units. The tolerance is just over one
    // step of 2 * 0.02 = 0.04, because a step may fall on either side of the end.
    for (int i = 0; i < rate; ++i) game->Advance(1.0f / rate);
    EXPECT_NEAR(walker->At().x, 2, 0.041f) << rate;
  }
}

TEST_F(MoverTest, IsDrawnAndFollowedSmoothlyBetweenPhysicsSteps) {
  Slab();
  Walker* walker = MakeWalker(kZero);
  walker->stick = kRight;
  Node("follower", kZero)->Add<engine::VirtualCamera>()->follow = walker->Object();
  SceneObject* camera = Spawn(R"({"components": [{"type": "Camera"}, {"type": "CameraBlender"}]})");
  Frames(10, 1 / 60.f);
  float lastDrawn = engine::DrawnPosition(walker->Object()).x;
  for (int frame = 0; frame < 30; ++frame) {
    Frames(1, 1 / 60.f);
    const Vec3 real = walker->At();
    // The real position only changes in physics steps, so it stays on multiples of 0.04, while the
    // drawn one below advances by 2 / 60 in each frame.
    EXPECT_NEAR(std::remainder(real.x, 0.04f), 0, 1e-4f);
    {
      // While this object lives, positions read as they are drawn. The inner block ends its life,
      // and the check after the block makes sure that the real position is back.
      const engine::DrawnPlacements drawn;
      EXPECT_NEAR(walker->At().x - lastDrawn, 2 / 60.f, 5e-4f) << frame;
      lastDrawn = walker->At().x;
    }
    EXPECT_EQ(walker->At(), real);
    EXPECT_NEAR(camera->Position().x, lastDrawn, 1e-5f);
  }
}

TEST_F(MoverTest, TurnsAtItsRateAndAboutToTheRight) {
  Slab();
  Walker* walker = MakeWalker(kZero);
  walker->stick = -kForward;
  Frames(2);
  // The first frame only passes on the stick and the second turns by 14.4 degrees. A turn to the
  // left would read 345.6 here.
  EXPECT_NEAR(walker->Object()->EulerAngles().y, 14.4f, 0.01f);
  // 180 / 14.4 = 12.5, so the turn takes 13 steps: one is done and these 12 complete it without
  // overshooting.
  Frames(12);
  EXPECT_AT(walker->Object()->Forward(), -kForward, 1e-5f);
  walker->stick = kRight;
  Frames(2);
  EXPECT_NEAR(walker->Object()->EulerAngles().y, 165.6f, 0.01f);
}

TEST_F(MoverTest, InputLastsOneStepAndAStopPointWithinReachEndsIt) {
  SceneObject* object = Node("falling", {0, 5, 0});
  auto* mover = object->Add<StaffMoveController>();
  EXPECT_EQ(mover->Controller()->Centre(), kUp);
  int calls = 0;
  // Only the direction of the vector counts, not its length of 9. Half speed for one step gives 2
  // * 0.5 * 0.02 = 0.02, which falls short of the stop point at 0.05.
  mover->SetDirection(kRight * 9.0f, 0.5f, {0.05f, 0, 0}, [&] { ++calls; });
  Frames(2);
  // The second step had no new input, so x stays at 0.02, while the fall goes on and grows: 0.004
  // in the first step, 0.008 in the second.
  EXPECT_AT(object->Position(), {0.02f, 5 - 0.004f - 0.008f, 0}, 1e-5f);
  EXPECT_EQ(calls, 0);

  const float height = object->Position().y;
  // The stop point is now about 0.036 away, less than a full step of 0.04, so the mover is put
  // exactly there. The point's own height is ignored.
  mover->SetDirection(kZero, 0, {0.05f, 0, 0.02f}, [&] { ++calls; });
  Frames(1);
  EXPECT_EQ(object->Position(), Vec3(0.05f, height, 0.02f));
  Frames(3);
  // The count covers both callbacks: the first was never called, and the second isn't repeated in
  // the later frames.
  EXPECT_EQ(calls, 1);
}

TEST_F(MoverTest, SwitchedOffItHangsInTheAirUntilItIsSentSomewhere) {
  Walker* walker = MakeWalker(kUp);
  // The controller alone is switched off first, then the mover too. The walker keeps sending its
  // zero stick all the while, and that must not wake either of them.
  walker->mover->Controller()->SetEnabled(false);
  Frames(5);
  walker->mover->SetEnabled(false);
  Frames(5);
  EXPECT_EQ(walker->At(), kUp);
  walker->stick = kRight;
  Frames(2);
  // The first frame with the stick switches the mover on again, and the second makes one step:
  // 0.04 ahead and 0.004 down.
  EXPECT_AT(walker->At(), {0.04f, 0.996f, 0});
}

TEST_F(MoverTest, TriggersCarryNobodyAndTheLowerHalfOfABoxLiftsByItsHeight) {
  Trigger("puddle", kZero);
  Walker* falling = MakeWalker(kZero);
  Box("crate", {5, 0.5f, 0});
  Walker* lifted = MakeWalker({5, 0.2f, 0});
  Frames(1);
  EXPECT_TRUE(falling->mover->IsGround());
  EXPECT_LT(falling->At().y, 0);
  // The crate reaches from 0 to 1 and the walker starts at 0.2, in its lower half. It is lifted by
  // the whole height plus the gap, 0.2 + 1 + 0.01, and not merely set on top at 1.01.
  EXPECT_NEAR(lifted->At().y, 1.21f, 1e-4f);
}

TEST_F(MoverTest, StepsOntoATileAndDownAgain) {
  Slab();
  Box("tile", {2, 0.05f, 0}, {2, 0.1f, 2});
  Walker* walker = MakeWalker(kZero);
  walker->stick = kRight;
  // One frame passes on the stick and 50 steps of 0.04 lead to x = 2, the middle of the tile,
  // whose top is at 0.1. Another 75 steps add 3 and lead off it.
  Frames(51);
  EXPECT_AT(walker->At(), {2, 0.11f, 0});
  Frames(75);
  EXPECT_AT(walker->At(), {5, 0.01f, 0});
}

// Furniture that has appeared around a character. It becomes solid once the character has left it.
struct Passable : Component {
  // As a trigger the collider lets the character stay inside. Leaving it calls OnTriggerExit,
  // which makes it solid, so there is no second way in.
  void OnStart() override { Need<Collider>()->SetTrigger(true); }
  void OnTriggerEnter(Collider*) override { ++enters; }
  void OnTriggerExit(Collider*) override { Need<Collider>()->SetTrigger(false); }
  int enters = 0;
};

using PlannerTest = GameTestBase;

TEST_F(PlannerTest, LeavesASofaThatHasAppearedAroundIt) {
  Lawn()->Build();
  Walker* player = MakeWalker({3, 0, 3}, /*withPlanner=*/true);
  RunFor(1);
  Passable* sofa = Wall({3, 0.4f, 3.1f}, {2, 0.8f, 1})->Add<Passable>();
  Frames(10);
  EXPECT_AT(player->At(), {3, 0.01f, 3}, 1e-5f);
  EXPECT_EQ(sofa->enters, 1);

  // Being sent to the place where it already stands still moves the player, because that place is
  // now covered. The sofa's near side is at z = 3.1 - 0.5 = 2.6, and the player comes out in front
  // of it.
  player->planner->GoToTargetPosition(player->At());
  RunFor(1);
  EXPECT_AT(player->At(), {3, 0.01f, 2.36f}, 0.05f);
  EXPECT_EQ(sofa->enters, 1);
  player->planner = nullptr;
  player->stick = kForward;
  RunFor(1);
  // The sofa is solid by now and stops the player about 0.2 before its side at 2.6.
  EXPECT_AT(player->At(), {3, 0.01f, 2.396f}, 0.005f);
}

TEST_F(PlannerTest, WalksAroundFurnitureToTheSpotWithoutAllocating) {
  Slab();
  for (int i = 0; i < 12; ++i) {
    // The division is done in whole numbers and gives three rows of four, each piece turned 25
    // degrees further. Piece 7 stands at x = 3, z = 0, turned by 175 degrees.
    Wall({i % 4 * 2.0f - 3, 0.5f, i / 4 * 2.0f - 2}, {1.2f, 1, 0.6f})
        ->Object()
        ->SetLocalEuler({0, i * 25, 0});
  }
  Lawn()->Build();
  Walker* walker = MakeWalker({-5, 0, -3}, /*withPlanner=*/true);
  Trigger("detector", kUp, kOne, walker->Object());
  DynamicBox("rolling", {8, 30, 8});
  const auto walkTo = [&](Vec3 target) {
    walker->target = target;
    // The planner only learns of the target in the walker's next frame. Without this one, IsMoving
    // could still answer for the previous walk.
    Frames();
    int frames = 0;
    while (walker->planner->IsMoving() && frames < 500) {
      Frames(1, 1 / 60.f);
      ++frames;
    }
    return frames;
  };
  // At 60 frames and 2 units per second this allows a path of 13.5 units, or 405 frames. The
  // straight line alone is about 11.7 long.
  EXPECT_LT(walkTo({5, 3, 3}), 60 * 13.5f / 2);
  EXPECT_AT(walker->At(), {5, 0.01f, 3}, 1e-4f);
  walkTo({-5, 0, -3});
  // The same way was walked there and back before, so buffers that grow on first use have their
  // size by now.
  EXPECT_EQ(CountAllocations([&] { walkTo({5, 0, 3}); }), 0);

  // Otherwise the walker would go on sending its target in every frame.
  walker->target.reset();
  EXPECT_FALSE(walker->planner->IsCanNotMove());
  RunFor(0.16f);
  EXPECT_TRUE(walker->planner->IsCanNotMove());
}

TEST_F(PlannerTest, WalksAroundObstaclesThatAppearInItsWay) {
  Lawn()->Build();
  Walker* walker = MakeWalker({0, 0, -5}, /*withPlanner=*/true);
  walker->target = {1, 0, 5};
  RunFor(0.3f);
  // The wall covers x from -3 to 3 at z = 0, and after 0.3 seconds the walker has come at most 0.6
  // units, so it is still well in front.
  Wall({0, 0.5f, 0}, {6, 1, 0.4f});  // on the old path, the walker would creep along this wall
  EXPECT_TRUE(RunUntil([&] { return !walker->planner->IsMoving(); }, 8));
  EXPECT_AT(walker->At(), {1, 0.01f, 5}, 0.01f);
}

TEST_F(PlannerTest, ArrivesWhereverItIsSentInACrowdedGarden) {
  const auto anywhere = [](float y) {
    return Vec3(Random::Range(-6.0f, 6.0f), y, Random::Range(-6.0f, 6.0f));
  };
  for (int i = 0; i < 60; ++i) {
    Wall(anywhere(0.5f), {0.9f, 1, 0.4f})->Object()->SetLocalEuler({0, Random::Range(0, 180), 0});
  }
  Lawn()->Build();
  Walker* walker = MakeWalker({-8, 0, -8}, /*withPlanner=*/true);
  engine::NavPath path;
  for (int errand = 0; errand < 60; ++errand) {
    const Vec3 target = anywhere(0);
    // A random target may lie inside furniture. The walker is therefore expected at the last
    // corner of the path, which is found from the same starting point before it sets off.
    ASSERT_TRUE(engine::Navigation::FindPath(walker->At(), target, path));
    walker->planner->GoToTargetPosition(target);
    ASSERT_TRUE(RunUntil([&] { return !walker->planner->IsMoving(); }, 20));
    EXPECT_AT(walker->At(), path.corners.back() + kUp * 0.01f, 0.01f) << errand;
  }
}

TEST_F(PlannerTest, StopStartEndAndTheSwitches) {
  Lawn()->Build();
  Walker* walker = MakeWalker({1, 0, 1}, /*withPlanner=*/true);
  StaffAIBase* planner = walker->planner;
  RunFor(0.2f);
  planner->GoToTargetPosition(walker->At());
  EXPECT_FALSE(planner->IsMoving());
  EXPECT_EQ(planner->Direction(), kZero);

  // A stopped planner still accepts a target and counts as moving, but it gives no direction until
  // StartMove.
  planner->StopMove();
  planner->GoToTargetPosition({1.5f, 0, 1});
  EXPECT_TRUE(planner->IsMoving());
  EXPECT_EQ(planner->Direction(), kZero);
  planner->StartMove();
  // The direction is the whole way to the next point, 1.5 - 1 = 0.5, and isn't scaled to length 1.
  EXPECT_AT(planner->Direction(), {0.5f, 0, 0});

  planner->SetOpenAI(false);
  planner->GoToTargetPosition({7, 0, 7});
  EXPECT_EQ(planner->Direction(), kZero);
  planner->SetOpenAI(true);
  // The flag is static, so it must be set back for whatever runs after. The request made meanwhile
  // is dropped, and the path point of the earlier target remains.
  MetaHandler::ChangeRoom::OpenData::canNav = false;
  planner->GoToTargetPosition({7, 0, 7});
  MetaHandler::ChangeRoom::OpenData::canNav = true;
  EXPECT_AT(planner->CurPathPointPosition(), {1.5f, 0, 1});

  planner->ForceEndMove();
  planner->StartMove();
  // The same target is ignored until the walker has stood still for a moment.
  planner->GoToTargetPosition({1.5f, 0, 1});
  EXPECT_FALSE(planner->IsMoving());
  EXPECT_EQ(planner->CurPathPointPosition(), kZero);
  RunFor(0.2f);
  planner->GoToTargetPosition({1.5f, 0, 1});
  EXPECT_TRUE(planner->IsMoving());
}

TEST_F(PlannerTest, GivesUpAtAnObstacleThatNoPathKnows) {
  Walker* walker = MakeWalker({1, 0, 1}, /*withPlanner=*/true);
  // There is no lawn yet and so nothing to find a path on, which must be logged as an error.
  walker->planner->GoToTargetPosition({1, 0, 5});
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("导航网格")));

  Lawn()->Build();
  // The glass is added after the lawn was built and the path leads straight through it. Its near
  // side is at z = 1.95, so the walker gets stuck about 0.2 before it, short of the target at 2.3.
  Box("glass", {1, 1, 2}, {9, 2, 0.1f});
  walker->planner->GoToTargetPosition({1, 0, 2.3f});
  EXPECT_TRUE(RunUntil([&] { return !walker->planner->IsMoving(); }, 0.7f));
  EXPECT_TRUE(RunUntil([&] { return walker->planner->IsCanNotMove(); }, 0.2f));
  EXPECT_LT(walker->At().z, 1.75f);
}

}  // namespace
