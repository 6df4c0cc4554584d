/*
 * Drives seven demo scenes the way a user would and compares what they show with fixed
 * expectations. Each test starts with Open, then feeds taps, swipes, keys or the wheel and lets
 * frames or seconds pass before it looks, because input and animation take effect over time.
 * Results are read from the log, from components found by node name and from animator state names,
 * and KeepPicture is called once in a test. Within a test the steps build on each other, so moving
 * one changes what the later checks meet.
 */
#include "demo/art/demo_scenery.h"
#include "demo/art/dino_controll.h"
#include "demo/dev/dev_tests.h"
#include "demo/skin/skin_demo.h"
#include "engine/animation/animator.h"
#include "engine/assets/content.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "engine/mesh/morph.h"
#include "support/scene_test.h"

namespace {

using engine::Animator;

class DemoScenes : public SceneTest {
 protected:
  // The three frames let the scene update before a test looks at it or touches it.
  void Open(std::string_view scene) {
    OpenScene(scene);
    Frames(3);
  }
  // The buttons are given by their distance from the top edge, while Tap counts y from the bottom.
  // On a screen 1000 high, 125 from the top becomes y 875.
  void TapDebugButton(float x, float fromTop) {
    Tap({x, engine::Screen::Height() - fromTop});
    Frames(3);
  }
};

TEST_F(DemoScenes, TilesComeAndGoTheSpongeCleansAndTheAdvertPlays) {
  Open("DevTest");
  EXPECT_TRUE(Logged("Routine2 waits"));
  EXPECT_TRUE(Logged("Routine3 ends at 1"));
  EXPECT_FALSE(Logged("Routine3 waits"));
  const auto* test = Named("tiles")->Need<Test_SaveAndLoadObjects>();
  RunFor(0.3f);
  // Counted before the swipe. The swipe has to lower the count by more than 3000, so a count of
  // 10000 must fall below 7000 and small changes don't pass.
  const int dirt = test->floorCounts.a;
  Swipe({0, 0.3f, -3}, {2, 0, 3});
  RunFor(0.3f);
  EXPECT_LT(test->floorCounts.a, dirt - 3000);
  Release();

  ASSERT_TRUE(TapOn("Create"));
  ASSERT_TRUE(TapOn("Create"));
  ASSERT_TRUE(TapOn("Save"));
  // The number after both taps on Create together, not after one of them.
  EXPECT_EQ(test->Object()->ChildCount(), 100);
  EXPECT_TRUE(Logged("tile.transform.GetChild(i).namemodel"));
  KeepPicture("DevTest");
  ASSERT_TRUE(TapOn("Load"));
  // Load is given a frame before the children are counted.
  Frames();
  EXPECT_EQ(test->Object()->ChildCount(), 0);
  ASSERT_TRUE(TapOn("Advert"));
  // Waits for the closing line first, since the absence of the failure line means little while the
  // advert is still running.
  EXPECT_TRUE(RunUntil([&] { return Logged("展示广告完成"); }));
  EXPECT_FALSE(Logged("展示广告失败"));
}

TEST_F(DemoScenes, EveryLoadGetsItsLine) {
  Open("AddressableTest");
  // Looks up one label at a time, as a span of length one, so that a failure names the label that
  // has no files.
  for (const std::string& label : Named("test")->Need<AddressableTest>()->labels)
    EXPECT_FALSE(engine::FindAddresses({&label, 1}).empty()) << label << " has no files to load";
  const auto& lines = Named("test")->Need<AddressableTest>()->loadingProgressText;
  for (int picture = 0; picture < 2; ++picture) {  // a file is loading in at least one of these slow frames
    // Two jumps of 70 seconds. A load that spans one of them reports about 70 and a load that
    // spans both about 140, which is what the pattern below accepts.
    engine::Time::Skip(70);
    Frames();
  }
  // This must stop the test when it fails, because the lines are indexed up to 17 below and a
  // shorter list would be read past its end.
  ASSERT_TRUE(RunUntil([&] { return lines.size() == 18; }, 600));
  EXPECT_THAT(lines, testing::Contains(testing::ContainsRegex(" take (70|140)")))
      << "the time of slow frames is missing";
  EXPECT_THAT(lines[15], HasSubstr("lv2.png Sprite take "));
  for (const std::string& line : {lines[0], lines[15], lines[17]})
    EXPECT_FALSE(line.ends_with(" 0s")) << line;
  Frames(3);
  KeepPicture("AddressableTest");
}

TEST_F(DemoScenes, ButtonsChangeOnePartAtATimeAndTheAttacksRepeat) {
  Open("SkinDemo");
  const Vela::Skin::UCharacterController& hero = *Named("Main")->Need<Vela::Skin::Main>()->character;
  // Finds the renderer anew at each call, so that the count stays right even if a tap replaces
  // Instance.
  const auto materials = [&] { return hero.Instance->Need<engine::Renderer>()->MaterialCount(); };
  EXPECT_EQ(materials(), 1);
  TapDebugButton(1000, 125);  // switches merging off
  TapDebugButton(50, 105);
  TapDebugButton(250, 55);
  // The feet carry another number than the other three parts, which shows that parts change
  // separately.
  EXPECT_THAT(
      (std::array{hero.equipment_head, hero.equipment_chest, hero.equipment_hand, hero.equipment_feet}),
      ElementsAre("ch_pc_hou_004_tou", "ch_pc_hou_004_shen", "ch_pc_hou_004_shou", "ch_pc_hou_006_jiao"));
  // The count was 1 while the parts were merged. Now there must be at least one for each of the
  // four parts above.
  EXPECT_GE(materials(), 4);
  EXPECT_EQ(hero.WeaponInstance->name, "ch_we_one_hou_008");
  EXPECT_EQ(hero.Instance->NeedInChildren("weapon_hand_r")->ChildCount(), 1);
  KeepPicture("SkinDemo");

  TapDebugButton(1030, 25);
  // Seeing attack4 and after it attack1 shows that the row of attacks starts over instead of
  // stopping at its end.
  for (const char* state : {"attack4", "attack1"})
    EXPECT_TRUE(RunUntil([&] { return hero.animationController->IsInState(state); })) << state;
  // The same button ends the attacks, and the idle state must be back within the three frames of
  // the tap.
  TapDebugButton(1030, 25);
  EXPECT_TRUE(hero.animationController->IsInState("breath"));

  Named("binder")->Need<Vela::Skin::Src_SkinBind>()->Bind();
  Frames();
  EXPECT_EQ(Named("guest")->ChildCount(), 2) << "the binder and one character";
}

TEST_F(DemoScenes, TheDogObeysTheKeyboard) {
  Open("DogDemo");
  const SceneObject* dog = Named("dog");
  const Animator& animator = *dog->NeedInChildren<Animator>();
  HitKey("down", 0.5f);
  EXPECT_EQ(animator.StateName(), "Idle");
  HitKey("up", 1);
  EXPECT_NEAR(dog->Position().z, 1, 0.2f);
  // The key goes down before the next stretch, which is run instead of walked: from about 1 to 2.5
  // in half a second, three times the pace of the second before.
  HoldKey("left shift");
  HitKey("up", 0.5f);
  EXPECT_NEAR(dog->Position().z, 2.5f, 0.4f);
  HitKey("right", 1);
  EXPECT_NEAR(dog->EulerAngles().y, 180, 10);

  // The rows form one sequence, and the state left by a row decides what the next key does. So "e"
  // gives Sit Idle to a sitting dog but Bark to a standing one, and "left alt" first gets the dog
  // up and then lays it down. The last row shows that a dead dog no longer reacts to "up".
  const std::pair<const char*, const char*> rows[] = {{"left ctrl", "Sit Down"},
                                                      {"e", "Sit Idle"},
                                                      {"left alt", "Get Up From Sit"},
                                                      {"left alt", "Lay Down"},
                                                      {"up", "Get Up From Lying Down"},
                                                      {"space", "Jump"},
                                                      {"q", "Surprise"},
                                                      {"r", "Bite"},
                                                      {"e", "Bark"},
                                                      {"t", "Die"},
                                                      {"up", "Die"}};
  for (const auto& [key, state] : rows) {
    // Gives the previous row's move time to play before the next key arrives.
    RunFor(1.3f);
    HitKey(key);
    EXPECT_EQ(animator.StateName(), state) << key;
    if (animator.IsInState("Sit Idle")) KeepPicture("DogDemo");
  }
}

TEST_F(DemoScenes, TheDogObeysTheButtons) {
  Open("DogButtonsDemo");
  const Animator& animator = *Named("camera")->Need<FreeLookCamera>()->follow->Need<Animator>();
  // Order matters here too: the second tap on Sit comes while the dog walks, and it must go on
  // walking.
  const std::pair<const char*, const char*> rows[] = {{"Sit", "Sit Idle"},
                                                      {"GetUp", "Idle"},
                                                      {"ToggleWalk", "Walk"},
                                                      {"Sit", "Walk"},
                                                      {"ToggleRunning", "Run"}};
  for (const auto& [button, state] : rows) {
    ASSERT_TRUE(TapOn(button));
    RunFor(1);
    EXPECT_EQ(animator.StateName(), state) << button;
  }
  KeepPicture("DogButtonsDemo");
}

TEST_F(DemoScenes, TreesSwayAndTheCameraTrailsItsPilot) {
  Open("TreeDemo");
  const Vec3 start = Named("holder")->Position();
  // Taken before any time passes, as the reference for the sway. Within 0.8 seconds the tree must
  // turn by more than one degree while the holder, without input, stays where it is.
  const Quat lean = Named("tree 1")->Rotation();
  RunFor(0.8f);
  KeepPicture("TreeDemo");
  EXPECT_GT(Angle(lean, Named("tree 1")->Rotation()), 1);
  EXPECT_THAT(Named("holder")->Position(), IsAround(start, 0.001f));
  HitKey("up", 1);
  engine::Input::FeedWheel(-1);
  // After the key is up, the holder gets two more seconds to catch up before its place is
  // compared. By then it is 5 units ahead, and the single wheel step has changed the field of view
  // to 42.4.
  RunFor(2);
  EXPECT_THAT(Named("holder")->Position(), IsAround(start + kForward * 5.f, 0.15f));
  EXPECT_NEAR(Named("camera")->Need<engine::Camera>()->fieldOfView, 42.4f, 0.01f);
}

TEST_F(DemoScenes, TheDinosaurChangesItsMovesAgeAndEyes) {
  Open("DinoDemo");
  auto* dino = Named("dino")->Need<DinoControll>();
  // The state number and the animation played are separate things. From 12, "d" skips to 14. From
  // 16 it goes back to 0 but plays State 17, and "1" plays State 98 while the number stays 0.
  const struct {
    int from;
    const char* key;
    int to;
    const char* plays;
  } rows[] = {{12, "d", 14, "State 14"},
              {14, "a", 12, "State 12"},
              {0, "1", 0, "State 98"},
              {16, "d", 0, "State 17"}};
  for (const auto& row : rows) {
    // Written directly, so that a row doesn't depend on where the previous one ended.
    dino->dinoState = row.from;
    HitKey(row.key);
    Frames(2);
    EXPECT_EQ(dino->dinoState, row.to);
    EXPECT_EQ(dino->Need<Animator>()->StateName(), row.plays);
  }
  for (const char* key : {"e", "q", "q", "q", "q", "q", "z", "z"}) HitKey(key);
  RunFor(1);
  EXPECT_FLOAT_EQ(dino->Object()->LocalScale().x, 1.3f * 0.75f);
  // Kept for two uses: to compare with the mesh three frames later, and to name the bones in
  // headHeight.
  const engine::SharedMesh body = dino->dinoRenderer->GetMesh();
  EXPECT_THAT(ShapeWeights(*body), ElementsAre(0.5f));
  EXPECT_THAT(ShapeWeights(*dino->eyeRight->GetMesh()), ElementsAre(0, 0, 0, 1, 0));
  Frames(3);
  EXPECT_EQ(dino->dinoRenderer->GetMesh(), body) << "the mesh was rebuilt although no weight changed";
  KeepPicture("DinoDemo");

  // Finds the highest vertex that hangs on the head bone, or 0 if there is none. The vertices come
  // from the current mesh but the bone names from body, so the meshes of different ages must
  // number their bones alike.
  const auto headHeight = [&] {
    float highest = 0;
    for (const engine::Vertex& vertex : dino->dinoRenderer->GetMesh()->Data().vertices)
      if (body->Bones()[vertex.bone].name == "head") highest = std::max(highest, vertex.position.y);
    return highest;
  };
  const float half = headHeight();
  dino->SetGrowth(0);
  const float baby = headHeight();
  dino->SetGrowth(1);
  // Growth was 0.5 when half was measured, so it must lie midway between both ends. No frame
  // passes after SetGrowth, which means the new mesh has to be there as soon as it returns.
  EXPECT_NEAR(half, (baby + headHeight()) / 2, 0.001f);
  EXPECT_GT(baby, headHeight() * 1.3f);
}

}  // namespace
