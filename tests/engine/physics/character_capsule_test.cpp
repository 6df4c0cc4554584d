/*
 * Moves a character capsule step by step among boxes, capsules and meshes and checks where it ends
 * up. The capsule has a radius of 0.2 and halts about 0.004 short of a face, which is where the
 * expected positions at walls come from.
 */
#include "engine/mesh/mesh.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using namespace engine;
using CharacterCapsuleTest = GameTestBase;

Vec3 Walk(CharacterCapsule* capsule, Vec3 step, int count) {
  for (int i = 0; i < count; ++i) capsule->Move(step);
  return capsule->Object()->Position();
}

TEST_F(CharacterCapsuleTest, SlidesAlongAWallOfPanelsAtFullSpeedAndStandsStillInTheCorner) {
  Slab();
  for (int i = 0; i < 6; ++i) Box("panel", {i, 1, 1}, {1, 2, 0.1f});
  Box("end", {5.5f, 1, 0}, {0.1f, 2, 4});
  CharacterCapsule* capsule = Character("player", {0, 0.01f, 0});
  // 150 steps of 0.03 make 4.5 along x, slowed neither by the wall nor by the joints between its
  // panels. Across, the wall's face at 0.95 less 0.204 leaves 0.746.
  EXPECT_AT(Walk(capsule, {0.03f, 0, 0.03f}, 150), {4.5f, 0.01f, 0.746f}, 0.02f);
  const Vec3 corner = Walk(capsule, {0.03f, 0, 0.03f}, 50);
  EXPECT_AT(corner, {5.246f, 0.01f, 0.746f}, 0.005f);
  EXPECT_EQ(Walk(capsule, {0.03f, 0, 0.03f}, 1), corner);
}

TEST_F(CharacterCapsuleTest, OnlySolidsAboveAStepOnLayersThatItMeetsHoldItUp) {
  const std::tuple<const char*, float, bool, bool> rows[] = {
      {"Default", 1, false, true},          {"Default", 0.2f, false, false}, {"Default", 1, true, false},
      {"Npc_Interact_No", 1, false, false}, {"PHY_Tile", 1, false, false},   {"State_Lock", 1, false, true},
  };
  for (const auto& [layer, height, trigger, stops] : rows) {
    BoxCollider* box = Box("box", {2, height / 2, 0}, {0.05f, height, 1});
    box->Object()->SetLayer(LayerNumber(layer));
    box->SetTrigger(trigger);
    CharacterCapsule* capsule = Character("player", {0, 0.01f, 0});
    // One step of 5 is a hundred times the box's thickness, so a capsule that looked at just the
    // end of its step would pass through.
    EXPECT_EQ(Walk(capsule, {5, 0, 0}, 1).x < 2, stops) << layer << " " << height;
    DestroyNow(box->Object());
    DestroyNow(capsule->Object());
  }
}

TEST_F(CharacterCapsuleTest, WalksOutOfThingsThatAppearAroundItButNotFurtherIn) {
  CharacterCapsule* capsule = Character("player", kZero);
  // The cupboard begins at x = 0.1 and so reaches 0.1 into the capsule.
  Box("cupboard", {0.6f, 1, 0}, {1, 2, 1});
  EXPECT_EQ(Walk(capsule, {0.04f, 0, 0}, 5), kZero);
  EXPECT_AT(Walk(capsule, {-0.04f, 0, 0}, 5), {-0.2f, 0, 0});
  capsule->SetEnabled(false);
  EXPECT_AT(Walk(capsule, {-0.04f, 0, 0}, 5), {-0.2f, 0, 0});
}

TEST_F(CharacterCapsuleTest, NeverGetsIntoAnythingOnARandomWalk) {
  for (int i = 0; i < 48; ++i) {
    SceneObject* thing = Node("thing", {i % 7 * 1.3f - 3.25f, 0.8f, i / 7 * 1.3f - 3.25f});
    thing->SetLocalEuler({0, i * 23, 0});
    thing->SetLocalScale({0.7f, 1.6f, 0.5f});
    if (i % 4 == 0) thing->Add<BoxCollider>();
    if (i % 4 == 1) thing->Add<CapsuleCollider>();
    if (i % 4 >= 2) thing->Add<MeshCollider>()->SetMesh(CubeMesh());
    if (i % 4 == 3) thing->Need<MeshCollider>()->SetConvex(true);
  }
  CharacterCapsule* capsule = Character("player", kZero);
  std::vector<Collider*> found;
  float walked = 0;
  for (int leg = 0; leg < 300; ++leg) {
    const Vec3 from = capsule->Object()->Position();
    // The direction follows from the number of the leg, so the walk is the same in each run. The
    // pull towards the centre grows with the distance and keeps the capsule among the things.
    const Vec3 step = Euler(0, leg * leg * 37 % 360, 0) * kForward * 0.08f - from * 0.01f;
    for (int i = 0; i < 10; ++i) {
      // The sphere is a hair thinner than the capsule, so touching passes and sinking in fails.
      ASSERT_FALSE(
          Physics::OverlapSphere(Walk(capsule, step, 1) + kUp * 0.8f, 0.199f, found, MaskOf({"Default"})));
    }
    walked += Distance(from, capsule->Object()->Position());
  }
  EXPECT_GT(walked, 100);
}

}  // namespace
