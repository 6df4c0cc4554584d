/*
 * Puts rigid bodies into small scenes, lets time pass and checks where they end up and whether
 * they sleep. Scenes come from the helpers in props; time passes by whole frames or inside a
 * single Physics::Simulate call. The expected numbers rest on a frame of 0.02 s: 25 frames under a
 * gravity of -20 add -10 to the falling speed. Slab gives a floor whose top is at height 0.
 */
#include "engine/graphics/renderer.h"
#include "engine/mesh/mesh.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using namespace engine;
using RigidBodyTest = GameTestBase;

float HeightOf(const Component* body) { return body->Object()->Position().y; }

TEST_F(RigidBodyTest, FallsWithTheGravityOfTheMomentAndIsPushedWhateverItsMass) {
  RigidBody* body = DynamicBox("box", kZero);
  // Adding a second RigidBody gives back the one that is already there.
  EXPECT_EQ(body->Add<RigidBody>(), body);
  Frames(50);
  EXPECT_NEAR(body->Velocity().y, -9.85f, 0.01f);
  Physics::SetGravity({0, -20, 0});
  body->SetMass(7);
  // Push acts as an acceleration for one step, 100 * 0.02 = 2, so the mass of 7 does not matter.
  // AddImpulse divides by the mass, 14 / 7 = 2.
  body->Push({100, 0, 0});
  body->AddImpulse({0, 0, 14});
  Frames(25);
  EXPECT_AT(body->Velocity(), {2, -19.85f, 2}, 0.01f);

  body->SetKinematic(true);
  const Vec3 held = body->Object()->Position();
  Frames(5);
  EXPECT_EQ(body->Object()->Position(), held);
  body->SetKinematic(false);
  body->Object()->SetPosition(kZero);
  Frames(1);
  // The speed from before the hold is gone. One step from rest gives a speed of -20 * 0.02 = -0.4,
  // and that new speed moves the body by -0.4 * 0.02 = -0.008.
  EXPECT_AT(body->Object()->Position(), {0, -0.008f, 0});
}

TEST_F(RigidBodyTest, ASleepingBodyFallsHoweverItsSupportIsRemoved) {
  const std::function<void(BoxCollider*)> ways[] = {
      [](BoxCollider* shelf) { Destroy(shelf->Object()); },
      [](BoxCollider* shelf) { shelf->SetTrigger(true); },
      [](BoxCollider* shelf) { shelf->Object()->SetPosition({0, -90, 0}); },
      [](BoxCollider* shelf) { shelf->SetSize(Vec3(0.1f)); },
      [](BoxCollider* shelf) { shelf->Object()->SetLayer(LayerNumber("UI_3D")); },
  };
  float x = 0;
  for (const auto& takeAway : ways) {
    x += 10;
    SCOPED_TRACE(x);
    BoxCollider* shelf = Box("shelf", {x, -0.5f, 0}, {4, 1, 4});
    // The box stands over x + 0.5 to x + 1.5, off the shelf's middle, so a shelf shrunk to 0.1 no
    // longer reaches under it.
    RigidBody* body = DynamicBox("box", {x + 1, 1, 0});
    EXPECT_FALSE(body->IsSleeping());
    RunFor(2);
    EXPECT_TRUE(body->IsSleeping());
    EXPECT_NEAR(HeightOf(body), 0.5f, 0.01f);
    takeAway(shelf);
    RunFor(1);
    EXPECT_LT(HeightOf(body), -2);
  }
}

TEST_F(RigidBodyTest, CollidersOnChildrenAreTheBodyAndMayChangeWhileItFalls) {
  Slab();
  SceneObject* stack = Box("stack", {0, 4, 0})->Object();
  RigidBody* body = stack->Add<RigidBody>();
  Destroy(stack->Get<BoxCollider>());
  auto* hull = Node("roll", {0, -1, 0}, stack)->Add<MeshCollider>();
  hull->SetMesh(CubeMesh());
  RunFor(0.2f);
  stack->SetLocalScale(Vec3(0.5f));
  RunFor(2);
  EXPECT_TRUE(body->IsSleeping());
  // At half scale the child hangs 0.5 below the root and its cube reaches 0.25 further down, so
  // the root rests at 0.75.
  EXPECT_AT(stack->Position(), {0, 0.75f, 0}, 0.02f);
}

TEST_F(RigidBodyTest, ALockedSawStaysInItsPlaneAndIsStoppedByItsOwnLayerOnly) {
  const int limit = LayerNumber("CutGrass_WallLimitCollider");
  Box("hedge", {1, 0, 0.3f});
  Box("limit", {3, 0, 0.3f}, {1, 9, 1})->Object()->SetLayer(limit);
  SceneObject* head = Node("head", {0, 0, 0.1f});
  Box("collider", kZero, {0.5f, 0.5f, 3}, head)->Object()->SetLayer(limit);
  RigidBody* saw = head->Add<RigidBody>();
  saw->SetUseGravity(false);
  saw->SetLocks(120);
  for (int i = 0; i < 100; ++i) {
    saw->SetVelocity({2, 0, 5});
    Frames();
  }
  // The limit's near face is at 2.5 and the saw's collider reaches 0.25 ahead, hence 2.25. The
  // hedge at 1 is passed through; unstopped, 100 frames at speed 2 would lead to x = 4.
  EXPECT_NEAR(head->Position().x, 2.25f, 0.05f);
  EXPECT_EQ(head->Position().z, 0.1f);
  EXPECT_EQ(head->Rotation(), kNoRotation);
}

TEST_F(RigidBodyTest, ACharacterPushesDynamicBodiesButWalksThroughThingsToPickUp) {
  Slab();
  RigidBody* crate = DynamicBox("crate", {1, 0.5f, 0});
  RigidBody* litter = DynamicBox("litter", {0, 0.2f, 0}, Vec3(0.4f));
  litter->Object()->SetLayer(LayerNumber("PHY_Player_Interact"));
  CharacterCapsule* player = Character("player", {-1, 0.01f, 0});
  RunFor(2);
  for (int i = 0; i < 60; ++i) {
    player->Move({0.04f, 0, 0});
    Frames();
  }
  // 60 moves of 0.04 from -1 end at 1.4, so neither the litter nor the crate has held the player
  // back.
  EXPECT_NEAR(player->Object()->Position().x, 1.4f, 1e-3f);
  EXPECT_GT(crate->Object()->Position().x, 1.9f);
  EXPECT_AT(litter->Object()->Position(), {0, 0.2f, 0}, 0.01f);
}

TEST_F(RigidBodyTest, GarbageSettlesInsideTheCallAndAlikeInEveryRun) {
  const auto scatter = [] {
    Slab();
    std::vector<RigidBody*> pieces;
    for (int i = 0; i < 100; ++i) {
      // The remainders spread the pieces over about 8 by 6 units without using chance, no two at
      // the same spot, so that the places of two runs can be compared exactly.
      pieces.push_back(DynamicBox("piece", {i * 37 % 80 * 0.1f, 2, i * 53 % 60 * 0.1f}, {0.3f, 0.1f, 0.2f}));
      pieces.back()->Object()->SetEulerAngles(Vec3(71, 113, 29) * static_cast<float>(i));
      pieces.back()->SetMass(0.1f);
      pieces.back()->SetDrag(1);
      pieces.back()->SetAngularDrag(1);
    }
    Physics::SetSolverIterations(1);
    Physics::Simulate(100, 0.05f);
    EXPECT_GE(std::ranges::count_if(pieces, &RigidBody::IsSleeping), 97);
    std::vector<Vec3> places;
    for (const RigidBody* piece : pieces) {
      EXPECT_THAT(HeightOf(piece), testing::AllOf(testing::Gt(0.03f), testing::Lt(0.4f)));
      places.push_back(piece->Object()->Position());
    }
    return places;
  };
  const std::vector<Vec3> first = scatter();
  Relaunch();
  EXPECT_TRUE(scatter() == first);
}

TEST_F(RigidBodyTest, AHullIsAsLargeAsTheRoundedThingThatIsShown) {
  for (const char* model : {"plate/whole", "garbage/paper", "garbage/bottle", "tile/corner"}) {
    SceneObject* thing = Spawn(Concat(R"({"model": ")", model, R"("})"));
    auto* hull = thing->Add<MeshCollider>();
    hull->SetConvex(true);
    const Bounds shown = thing->Need<Renderer>()->WorldBounds();
    for (const Vec3 side : {kRight, kUp, kForward}) {
      const Vec3 nearest = hull->ClosestPoint(shown.Centre() + side * 100.f);
      EXPECT_NEAR(glm::dot(nearest - shown.max, side), 0, 0.003f) << model;
    }
  }
}

TEST_F(RigidBodyTest, ASheetOnTheSlabBuriesNothing) {
  Slab();
  Spawn(R"({"at": [0, 0.03, 0], "plane": [20, 20], "components": [{"type": "MeshCollider"}]})");
  std::vector<RigidBody*> pieces;
  for (int i = 0; i < 64; ++i) {
    pieces.push_back(DynamicBox("piece", {i % 8 - 4, 2, i / 8 - 4}, {0.3f, 0.1f, 0.3f}));
    pieces.back()->Object()->SetLocalEuler(Random::InsideSphere() * 40.f);
  }
  Physics::Simulate(100, 0.05f);
  for (const RigidBody* piece : pieces) {
    // The sheet lies at 0.03, so a lowest point within 0.01 of 0 shows that the pieces rest on the
    // slab and that the sheet does not hold them up.
    EXPECT_NEAR(piece->Need<Collider>()->WorldBounds().min.y, 0, 0.01f);
    EXPECT_TRUE(piece->IsSleeping());
  }
}

}  // namespace
