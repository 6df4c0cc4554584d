/*
 * Drives scene loading, stored records, the behaviour tree and particle collision reports on a
 * framework that the fixture starts in its constructor. The tests let frames pass and then look at
 * what callbacks recorded, at saved data or at the current tree node. Callbacks capture locals by
 * reference, so those locals must outlive the frames that are run.
 */
#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "framework/tessel/behaviour_tree.h"
#include "framework/tessel/core.h"
#include "framework/tessel/scene.h"
#include "framework/tessel/src_on_obj_collider_event.h"
#include "framework/tessel/storage.h"
#include "framework/tessel/ui.h"
#include "support/scene_test.h"

namespace {

using namespace Tessel::BehaviourTree;
using Tessel::LoadType;
using Tessel::Storage;

struct Purse {
  int coins = 0;
  static void Describe(Type<Purse>& type) { type.Fields<&Purse::coins>(); }
};

class TesselTest : public SceneTest {
 protected:
  TesselTest() { Tessel::Entrance(); }
};

TEST_F(TesselTest, ASceneLoadsThenCallsBackThenGetsTheInterface) {
  std::vector<std::string> arrived;
  const auto note = [&] {
    arrived.push_back(engine::ActiveSceneName());
    // The callback comes before the interface camera joins the new scene's main camera, so the
    // stack is still empty here and filled at the end of the test.
    EXPECT_THAT(Ref(engine::Camera::Main())->stack, IsEmpty());
  };
  Tessel::Scene::goScene("BoardDemo", note, LoadType(2));
  Tessel::Scene::goScene("DragDemo", note, LoadType::Resources);
  Frames(5);
  Tessel::Scene::goScene("scenes/ClickDemo.scene", note, LoadType::Addressable);
  Frames(5);
  EXPECT_THAT(arrived, ElementsAre("DragDemo", "ClickDemo"));
  EXPECT_THAT(Ref(engine::Camera::Main())->stack, ElementsAre(UI::uiCamera()));
}

TEST_F(TesselTest, ARecordIsSeededOnceAndKeepsWhatWasSaved) {
  engine::SetContent("streaming/purse.json", R"({"coins": 5})");
  EXPECT_ANY_THROW(Storage::getData<Purse>());
  EXPECT_ANY_THROW(Storage::readJsonData<Purse>("purse.json"));
  // Reading fails until the record has been generated. The shipped 5 is only a seed: after ++ and
  // saveData the stored 6 wins, both over checkConfig2 and over a second generate.
  Storage::GenerateJsonData<Purse>("purse.json");
  EXPECT_EQ(Storage::getData<Purse>().coins, 5);
  ++Storage::getData<Purse>().coins;
  Storage::saveData<Purse>();
  bool seeded = false;
  BehaviourSubstitute::SStartRoutine(Storage::checkConfig2("purse.json", [&] { seeded = true; }));
  ASSERT_TRUE(RunUntil([&] { return seeded; }));
  Storage::GenerateJsonData<Purse>("purse.json");
  EXPECT_EQ(Storage::getData<Purse>().coins, 6);

  Storage::checkConfig("absent.json");
  EXPECT_THAT(TakeErrors(), ElementsAre("ReadStreamAssetsFail => absent.json"));
  EXPECT_FALSE(std::filesystem::exists(dataFolder / "absent.json"));
}

TEST_F(TesselTest, TheTreeRunsTheFirstTaskThatMayForItsWholeTime) {
  bool found = false, mayMove = false;
  BehaviourTreeSingle tree;
  tree.addRootNode(BehaviourTreeDefine::createBT1());
  tree.setConditionFunc([&] { return found; }, foundOpponent);
  tree.setConditionFunc([&] { return mayMove; }, MoveToTest);
  EXPECT_ANY_THROW(tree.setConditionFunc({}, MoveToTest));
  tree.conditionRegisterToNode();
  tree.begin(0.3f);
  EXPECT_TRUE(Logged("bt1RootNode<====FoundOpponentSelectNode"));
  found = true;
  RunFor(1.9f);
  EXPECT_EQ(tree.currNode->nodeName, "Idle");
  RunFor(0.2f);
  // The condition turns true at 2.1 s, yet RunTo is still current at 3.9 s: a running task keeps
  // its whole time before a new choice is made. MoveTo has taken over by 6.4 s.
  mayMove = true;
  RunFor(1.8f);
  EXPECT_EQ(tree.currNode->nodeName, "RunTo");
  RunFor(2.5f);
  EXPECT_EQ(tree.currNode->nodeName, "MoveTo");

  BehaviourTreeSingle barren;
  barren.addRootNode(std::make_shared<RootNode>("barren"));
  // A root without children has nothing to run, and the loop throws.
  EXPECT_ANY_THROW(barren.doLoop());
}

TEST_F(TesselTest, ParticlesThatCollideAreReportedOnBothSides) {
  SceneObject* roof = Spawn(R"({"name": "roof", "at": [0, 2, 0], "components": [{"type": "BoxCollider"}]})");
  SceneObject* jet = Spawn(R"({"name": "jet", "components": [{"type": "ParticleEmitter", "collides": true,
      "bursts": [{"count": 5}], "cone": [0, 0], "speed": [8, 8]}]})");
  std::vector<std::string> others;
  for (SceneObject* side : {jet, roof})
    side->Add<SrcOnObj_ColliderEvent>()->particleHitHandlers +=
        [&](SceneObject* other) { others.push_back(other->name); };
  RunFor(1);
  // The burst holds five particles, but each side is told once: the jet hears "roof" first, then
  // the roof hears "jet".
  EXPECT_THAT(others, ElementsAre("roof", "jet"));
}

}  // namespace
