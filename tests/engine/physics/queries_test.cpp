/*
 * Casts rays, overlaps shapes and asks for closest points, and compares the answers with distances
 * that follow from the known sizes. No frame has to run in between: a collider that was just
 * moved, scaled or switched off must answer for its present state. The last test asks which layers
 * meet.
 */
#include "engine/graphics/renderer.h"
#include "support/game_test.h"
#include "support/physics_props.h"

namespace {

using namespace props;
using namespace engine;
using QueriesTest = GameTestBase;

// Each shape extends from its centre by 1 along x and by 0.5 along y and z.
std::vector<std::pair<const char*, std::function<Collider*(SceneObject*)>>> LyingShapes() {
  const auto mesh = [](bool convex) {
    return [=](SceneObject* object) {
      object->SetLocalScale({2, 1, 1});
      auto* collider = object->Add<MeshCollider>();
      collider->SetMesh(CubeMesh());
      collider->SetConvex(convex);
      return collider;
    };
  };
  return {{"turned and scaled box",
           [](SceneObject* object) {
             // The turn lays the local z along x, where the scale of 2 gives a reach of 1. The
             // negative scale must not turn the box inside out.
             object->SetLocalPlacement(object->Position(), Euler(0, 90, 0), {1, -1, 2});
             return object->Add<BoxCollider>();
           }},
          {"capsule",
           [](SceneObject* object) {
             auto* capsule = object->Add<CapsuleCollider>();
             capsule->SetAxis(CapsuleAxis::X);
             object->SetLocalScale({2, 1, 1});
             return capsule;
           }},
          {"hull", mesh(true)},
          {"triangles", mesh(false)}};
}

TEST_F(QueriesTest, EveryShapeAnswersWhereItStandsNow) {
  std::vector<Collider*> found;
  for (const auto& [name, add] : LyingShapes()) {
    SCOPED_TRACE(name);
    Collider* collider = add(Node(name, kZero));
    Physics::PushTransforms();
    // The move comes after the push, so the query itself has to notice it.
    collider->Object()->SetPosition({5, 0, 0});

    // The near end is at x = 5 - 1 = 4, which is 24 from the start and so out of reach for the ray
    // of 23.9 below.
    const auto hit = Physics::Raycast({{-20, 0, 0}, {3, 0, 0}});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, collider);
    EXPECT_AT(hit->point, {4, 0, 0}, 0.003f);
    EXPECT_AT(hit->normal, {-1, 0, 0}, 0.02f);
    EXPECT_FALSE(Physics::Raycast({{-20, 0, 0}, kRight}, 23.9f));
    EXPECT_FALSE(Physics::Raycast({{-20, 0.52f, 0}, kRight}));
    // A ray that starts inside a convex shape misses it, while the triangles are hit from within.
    EXPECT_EQ(Physics::Raycast({{5, 0, 0}, kUp}).has_value(), !collider->IsConvex());

    EXPECT_TRUE(Physics::OverlapSphere({5, 1, 0}, 0.51f, found));
    EXPECT_FALSE(Physics::OverlapSphere({5, 1, 0}, 0.49f, found));
    // Unturned, the box begins at 6.1, clear of the shape's end at 6. Turned by 45 degrees, its
    // edge reaches 0.707 from its centre, to 5.89.
    EXPECT_TRUE(Physics::OverlapBox({6.6f, 0, 0}, Vec3(0.5f), Euler(0, 45, 0), found));
    EXPECT_FALSE(Physics::OverlapBox({6.6f, 0, 0}, Vec3(0.5f), kNoRotation, found));
    EXPECT_AT(collider->ClosestPoint({5, 3, 0}), {5, 0.5f, 0});
    EXPECT_EQ(collider->ClosestPoint({5.2f, 0.1f, 0}), Vec3(5.2f, 0.1f, 0));
    DestroyNow(collider->Object());
  }
}

TEST_F(QueriesTest, OverlapsComeInOrderOfMakingWithTriggersAndByLayer) {
  std::vector<Collider*> made, found;
  for (int i = 0; i < 100; ++i)
    made.push_back(i % 2 ? Box("box", {i * 37 % 10, 0, i % 7}) : Trigger("area", kZero));
  Physics::OverlapSphere(kZero, 20, found);
  // The areas are all at the origin and the boxes are strewn about it, so an order by distance
  // would differ from the order of making.
  EXPECT_EQ(found, made);

  made[3]->Object()->SetLayer(LayerNumber("Water"));
  made[4]->Object()->SetLayer(LayerNumber("Water"));
  made[4]->SetEnabled(false);
  // The query replaces what found held before. Of the two colliders on the layer, the one switched
  // off is left out.
  Physics::OverlapSphere(kZero, 20, found, MaskOf({"Water"}));
  EXPECT_THAT(found, ElementsAre(made[3]));
}

TEST_F(QueriesTest, ABoxTakesItsMeshsSizeUnlessGivenOneAndSurvivesAPopIn) {
  SceneObject* floor = Node("floor", kZero);
  floor->Add<MeshRenderer>()->SetMesh(PlaneMesh({4, 6}));
  // The mesh is flat, so the box has no height, and a ray from above must still hit it.
  EXPECT_EQ(floor->Add<BoxCollider>()->Size(), Vec3(4, 0, 6));
  floor->SetLocalScale(kZero);
  EXPECT_FALSE(Physics::Raycast({{1, 1, 1}, kDown}));
  floor->SetLocalScale(kOne);
  EXPECT_TRUE(Physics::Raycast({{1, 1, 1}, kDown}));

  SceneObject* hidden = Spawn(R"({"active": false, "at": [0, 0, 9], "scale": 2, "components": [
      {"type": "BoxCollider", "size": [1, 2, 3], "trigger": true, "surface": {"bounce": 0.5}}]})");
  const BoxCollider* copy = Copy(hidden)->Get<BoxCollider>();
  EXPECT_TRUE(copy->IsTrigger());
  EXPECT_EQ(copy->Surface().bounce, 0.5f);
  // At scale 2 the half extents are 1, 2 and 3, and from z = 9 the far corner is at 12.
  EXPECT_AT(copy->WorldBounds().max, {1, 2, 12});
}

TEST_F(QueriesTest, TheShippedLayerRulesHoldBothWays) {
  const std::tuple<const char*, const char*, bool> rows[] = {
      {"Default", "Player", true},
      {"UI_3D", "Default", false},
      {"UI_3D", "UI_3D", false},
      {"CutGrass_WallLimitCollider", "CutGrass_WallLimitCollider", true},
      {"CutGrass_WallLimitCollider", "Player", false},
      {"OnlyInteractedPlayer", "Player", true},
      {"OnlyInteractedPlayer", "Npc_Interact_No", false},
      {"Player", "Npc_Interact_No", false},
      {"Npc_Interact_No", "Npc_Interact_No", false},
      {"State_Lock", "Player", true},
  };
  for (const auto& [a, b, meet] : rows) {
    // The table lists a pair in one order, and both orders have to agree.
    EXPECT_EQ(Physics::LayersCollide(LayerNumber(a), LayerNumber(b)), meet) << a << " and " << b;
    EXPECT_EQ(Physics::LayersCollide(LayerNumber(b), LayerNumber(a)), meet) << b << " and " << a;
  }
}

}  // namespace
