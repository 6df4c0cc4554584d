/*
 * Checks shared helpers one at a time, from singletons and pooling to texts, colliders and mesh
 * measures. Objects are built by hand or from JSON text, with Showing() wrapping a mesh in a
 * rendered object, so the expected numbers follow from the shapes given.
 */
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "framework/tessel/engine_tools.h"
#include "framework/vela/behaviour_extensions.h"
#include "framework/vela/mesh_tool.h"
#include "framework/vela/object_pool.h"
#include "framework/vela/ranges.h"
#include "framework/vela/serialization.h"
#include "framework/vela/singleton.h"
#include "framework/vela/tools.h"
#include "support/game_test.h"

namespace {

using CommonTest = GameTestBase;

struct Manager : SingletonBehaviour<Manager> {};

SceneObject* Showing(engine::SharedMesh mesh, SceneObject* parent = nullptr) {
  SceneObject* object = SceneObject::Create("mesh", parent);
  object->Add<engine::MeshRenderer>()->SetMesh(std::move(mesh));
  return object;
}

TEST_F(CommonTest, TheManagerThatWokeLastIsTheInstance) {
  SceneObject* holder = SceneObject::Create("managers");
  Manager* first = holder->Add<Manager>();
  holder->Add<Manager>();
  Manager* third = holder->Add<Manager>();
  DestroyNow(first);
  // Destroying a manager that is not the instance changes nothing. Destroying the instance clears
  // it, with no fall back to the second manager, which is still alive.
  EXPECT_EQ(Manager::Instance(), third);
  DestroyNow(third);
  EXPECT_EQ(Manager::Instance(), nullptr);
}

TEST_F(CommonTest, APoolStoresAnObjectOnceAndKeepsNothingAlive) {
  using Pool = ObjectPool<SceneObject>;
  const Ref<SceneObject> note = SceneObject::Create("note");
  Pool::PushObject("notes", note);
  Pool::PushObject("notes", note);
  EXPECT_EQ(Pool::GetObject("notes"), note.Get());
  EXPECT_EQ(Pool::GetObject("notes"), nullptr);

  SceneObject* gone = SceneObject::Create("gone");
  Pool::PushObject("notes", note);
  Pool::PushObject("notes", gone);
  DestroyNow(gone);
  Frames();
  // The destroyed object keeps its slot, so the count is 2. GetObject takes the newest entry,
  // finds it dead and gives null, although note is still stored beneath it.
  EXPECT_EQ(Pool::GetOneObjectPoolMemberCount("notes"), 2);
  EXPECT_EQ(Pool::GetObject("notes"), nullptr);
  Pool::ClearAllObjectPool();
  Frames();
  EXPECT_FALSE(note);
  EXPECT_EQ(Pool::GetOneObjectPool("notes"), nullptr);
}

TEST_F(CommonTest, AWrappedMapIsStoredAsTwoLists) {
  Serialization<std::string, int> map;
  // Keys and values are paired by position: c has no value and is dropped, and b stays ahead of a,
  // so the pairs keep the order of the text and are not sorted.
  ASSERT_TRUE(engine::FromJsonText(map, R"({"keys": ["b", "a", "c"], "values": [1, 2]})", {}));
  EXPECT_EQ(engine::ToJsonText(map), R"({"keys":["b","a"],"values":[1,2]})");
  EXPECT_EQ(engine::ToJsonText(Serialization<int>({4})), R"({"target":[4]})");
}

TEST_F(CommonTest, OneChildSearchGoesDepthFirstAndTheOtherPrefersDirectChildren) {
  SceneObject* root =
      Spawn(R"({"name": "x", "nodes": [{"name": "a", "nodes": [{"name": "x"}]}, {"name": "x"}]})");
  EXPECT_EQ(EngineTools::FindChildName(root, "x"), root->FindChild("a/x"));
  EXPECT_EQ(EngineTools::FindChildNameInScene("x"), root->FindChild("a/x"));
  EXPECT_EQ(Tools::FindChildRecursively(root, "x"), root->Child(1));
  Tools::ClearChildren(root);
  // Deferred destruction leaves the children attached for now; the immediate form takes them away
  // at once.
  EXPECT_EQ(root->ChildCount(), 2);
  Tools::ClearChildrenImmediate(root);
  EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(CommonTest, FrameDelaysCountFromTheCall) {
  Component* host = SceneObject::Create("host")->Add<Manager>();
  std::vector<int64_t> frames;
  const int64_t start = Time::FrameCount();
  for (int count : {2, 0}) {
    BehaviourExtensions::DelayFrameCount(host, count, [&] { frames.push_back(Time::FrameCount() - start); });
  }
  Frames(4);
  // A count of 0 runs in the calling frame, ahead of the delay of 2 that was requested first.
  EXPECT_THAT(frames, ElementsAre(0, 2));
}

TEST_F(CommonTest, FreeDirectionAndTimeTexts) {
  SceneObject* self = SceneObject::Create("self");
  SceneObject* const all[] = {self, Spawn(R"({"at": [0, 0, 5]})")};
  EXPECT_NEAR(engine::SignedAngle(kForward, Tools::GetNoObjDirection(self, all, 42), kUp), 45, 0.01);
  // No two directions are more than 180 degrees apart, so 181 rules out each candidate and forward
  // is the answer.
  EXPECT_EQ(Tools::GetNoObjDirection(self, all, 181), kForward);

  EXPECT_EQ(Tools::SecondsToTimeFormat(3725), " 01h02m05s");
  EXPECT_EQ(Tools::SecondsToTimeFormat(25 * 3600), " 01h00m00s");
  // The second argument shifts local time by 3600 s, so 21:05 reads 22:05.
  Time::Script(engine::SecondsOf({2026, 3, 4, 21, 5, 0}), 3600);
  EXPECT_EQ(Tools::GetTime_YMDHM(), "202603042205");
}

TEST_F(CommonTest, ARangeOfWholeNumbersLeavesItsEndOut) {
  EXPECT_EQ((Vela::Common::IntRange{3, 4}.RandomValue()), 3);
}

TEST_F(CommonTest, AFittedColliderIsMeasuredInTheObjectsOwnFrame) {
  SceneObject* sofa = Spawn(R"({"at": [5, 0, 5], "turn": [0, 45, 0]})");
  Showing(engine::CubeMesh(), sofa)->SetLocalPosition({2, 0, 0});
  SceneObject* hidden = Showing(engine::CubeMesh(), sofa);
  hidden->SetLocalPosition({4, 0, 0});
  hidden->SetActive(false);

  // The unit cubes span 1.5 to 2.5 and 3.5 to 4.5 along the sofa's own x. With true the hidden one
  // is left out and the centre is 2; with false the box runs from 1.5 to 4.5, hence size 3. The
  // second call must not leave two colliders.
  EXPECT_LT(Distance(MeshTool::SpownCollider(sofa, true).Centre(), Vec3(2, 0, 0)), 1e-5f);
  MeshTool::SpownCollider(sofa, false);
  ASSERT_EQ(sofa->GetAll<engine::BoxCollider>().size(), 1);
  EXPECT_LT(Distance(sofa->Need<engine::BoxCollider>()->Size(), Vec3(3, 1, 1)), 1e-5f);
  EXPECT_EQ(sofa->Position(), Vec3(5, 0, 5));
  EXPECT_NEAR(sofa->EulerAngles().y, 45, 1e-3);
}

TEST_F(CommonTest, AreaAndVolumeFollowTheScaleAndFlatTrianglesAddNothing) {
  SceneObject* box = Showing(engine::CubeMesh());
  box->SetLocalScale({2, 1, 3});
  // Area is 2 * (2 * 1 + 1 * 3 + 2 * 3) = 22 and volume is 2 * 1 * 3 = 6.
  EXPECT_NEAR(MeshExtend::GetArea(box), 22, 1e-4);
  EXPECT_NEAR(MeshExtend::GetVolume(box), 6, 1e-4);

  engine::MeshData slivers;
  for (uint32_t i = 0; i < 300; ++i) {
    // The points lie on one line through the origin, so the 100 triangles have no area; a rounding
    // slip into NaN would fail the comparison too.
    slivers.vertices.push_back({.position = Vec3(0.3f, 0.7f, 0.1f) * Random::Value()});
    slivers.indices.push_back(i);
  }
  EXPECT_NEAR(MeshExtend::GetArea(Showing(std::make_shared<engine::Mesh>("slivers", slivers))), 0, 0.01);

  bool told = false;
  EXPECT_EQ(MeshExtend::GetArea(Showing(nullptr), [&] { told = true; }), -1);
  EXPECT_TRUE(told);
}

TEST_F(CommonTest, RandomPointsAvoidWhatCoversThePlaneAndTheDrawingEnds) {
  SceneObject* floor = Showing(engine::PlaneMesh());
  // The box covers x from 0 to 10, so points may fall just at x <= 0; the 0.01 below is tolerance.
  Spawn(R"({"at": [5, 1, 0], "components": [{"type": "BoxCollider", "size": [10, 0.5, 12]}]})");
  const std::vector<Vec3> points = MeshTool::GetRandomPointsInMesh(floor, 20, 2);
  EXPECT_EQ(points.size(), 20);
  for (Vec3 point : points) EXPECT_TRUE(point.x <= 0.01f && point.y == 2) << point.x;
  EXPECT_THAT(MeshTool::GetRandomPointsInMesh(floor, 2, -1), IsEmpty());
}

}  // namespace
