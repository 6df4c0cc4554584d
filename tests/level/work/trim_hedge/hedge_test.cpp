/*
 * Plays the hedge day and checks what the player sees, hears and is led to. A typical test begins
 * the day, walks to the front of the hedge, stands still until the saw head appears and then
 * steers it over the face with the stick. The tests read the cutter, the step, the cell grid and
 * the hint view directly, and some set the charge or the return flag themselves to reach a state
 * quickly.
 */
#include "engine/animation/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "engine/physics/rigid_body.h"
#include "framework/tessel/ui.h"
#include "level/skills/skill_buff_manager.h"
#include "level/work/grass/garden_views.h"
#include "level/work/trim_hedge/src_role_cut_grass_wall.h"
#include "level/work/trim_hedge/step_cut_grass_wall.h"
#include "level/work/trimming_test.h"

namespace {

constexpr int kDay = 7;
constexpr float kPlenty = 100;  // the trimmer's charge

class HedgeTest : public TrimmingTest {
 protected:
  static Src_RoleCutGrassWall& Cutter() { return *Player().Need<Src_RoleCutGrassWall>(); }
  static Bounds Face() { return static_cast<Step_CutGrassWall&>(Step()).Face(); }
  static Vec3 Saw() { return Cutter().CutToolHead->Position(); }
  static View_Common_Greenhold& Hints() { return *UI::getView<View_Common_Greenhold>(); }
  // The saw head exists only while the player is up, so this must hold before Saw() or anything
  // else reads CutToolHead.
  static bool IsUp() { return Cutter().CutToolHead; }

  [[nodiscard]] bool WalkToHedge(float x = 0) { return WalkTo({x, 0, Face().min.z - 0.9f}); }
  [[nodiscard]] bool SendUp() { return WalkToHedge() && RunUntil(IsUp, 2); }
  // Moves the saw to a point given as x and y on the hedge's face. The charge is filled first so
  // that it can't run out on a long lane, and the stick stays held at the end. Giving up after 400
  // frames, or when the saw goes down, is silent, so the caller's own checks must notice a goal
  // that was missed.
  void SawTo(Vec2 goal) {
    CutGrassData::electricity = kPlenty;
    for (int frame = 0; frame < 400 && IsUp() && glm::distance(goal, Vec2(Saw())) > 0.1f; ++frame)
      Steer(goal - Vec2(Saw()));
  }
};

TEST_F(HedgeTest, HintsLeadUpAndTheFirstBiteIsSeenAndHeardAtOnce) {
  ASSERT_TRUE(Begin(kDay));
  ASSERT_TRUE(WalkTo(Here() + kForward));
  RunFor(0.6f);
  EXPECT_TRUE(Hints().guideHint2->IsActive());
  KeepPicture("hedge_1_start");
  ASSERT_TRUE(WalkToHedge());
  RunFor(0.7f);
  KeepPicture("hedge_2_standing");
  for (int frame = 0; frame < 3; ++frame) Steer({1, 0});
  EXPECT_TRUE(Hints().guideHint1->IsActive() && !Hints().guideHint2->IsActive());
  ASSERT_TRUE(WalkTo(Here() - kForward * 2.f));
  EXPECT_FALSE(Hints().guideHint1->IsActive() || Hints().guideHint2->IsActive());
  ASSERT_TRUE(WalkToHedge());
  LetGo();
  RunFor(1);
  EXPECT_FALSE(IsUp()) << "moving must restart the one-second wait";

  // Together with the second before, this puts the rise between 1 and 1.5 seconds after he stops.
  ASSERT_TRUE(RunUntil(IsUp, 0.5f));
  EXPECT_GT(Grid().InteractedCount(), 0);
  EXPECT_GT(TexelsCut(), 0);
  RunFor(0.08f);
  EXPECT_TRUE(Sounds("割草墙") && Sounds("刀片空转"));
  EXPECT_GT(ClippingsBelow(Cutter().CutToolHead), 0);
  EXPECT_TRUE(Hints().guideHint3->IsActive());
  EXPECT_FALSE(TapOn("btn_back")) << "the first time there must be no way back";
  RunFor(0.6f);
  EXPECT_FALSE(Sounds("割草墙")) << "the saw must be silent where nothing is left to cut";
  KeepPicture("hedge_3_up");
  Steer({1, 0});
  Frames();
  EXPECT_FALSE(Hints().guideHint3->IsActive());
}

TEST_F(HedgeTest, AHintThatThePlayerAlreadyFollowsNeverFlashesUp) {
  ASSERT_TRUE(Begin(kDay) && WalkToHedge());
  ASSERT_TRUE(RunUntil([] { return Player().isOutControll(); }, 2));
  const SceneObject& hint = *Hints().guideHint3;
  for (int frame = 0; frame < 20; ++frame) {
    Steer({1, 0});
    const auto* group = hint.Get<engine::CanvasGroup>();
    // The hint may already be active as long as its group is fully transparent.
    EXPECT_TRUE(!hint.IsActive() || (group && group->Alpha() == 0));
  }
  EXPECT_TRUE(IsUp());
}

TEST_F(HedgeTest, TheCameraGlidesUpAndDown) {
  ASSERT_TRUE(Begin(kDay) && WalkToHedge());
  const SceneObject& camera = *engine::Camera::Main()->Object();
  Vec3 place = camera.Position(), step = kZero;
  const auto watch = [&](float seconds) {
    for (; seconds > 0; seconds -= kFrame) {
      Frames();
      const Vec3 next = camera.Position() - place;
      // Compares the movements of two successive frames, not the distance itself: steps of 0.5 and
      // 0.6 in one direction pass, but a jump of 0.25 from rest fails. Both place and step outlive
      // each call, so the change from one watch to the next is covered too.
      EXPECT_LT(Distance(next, step), 0.2f) << "the camera leaps";
      place = camera.Position();
      step = next;
    }
  };
  watch(2);
  ASSERT_TRUE(IsUp());
  Cutter().ShouldReturnToWalkState = true;
  watch(1);
  EXPECT_FALSE(IsUp());
}

TEST_F(HedgeTest, APlayerWhoLooksAsideTurnsToTheHedgeSmoothly) {
  ASSERT_TRUE(Begin(kDay) && WalkToHedge());
  for (int frame = 0; frame < 6; ++frame) Steer({1, 0});
  LetGo();
  const auto aside = [] { return engine::Angle(Player().Object()->Rotation(), kNoRotation); };
  float before = aside();
  // Without a clear turn away first, the smoothness check below would have nothing to measure.
  EXPECT_GT(before, 60);
  for (int frame = 0; frame < 100 && !IsUp(); ++frame) {
    Frames();
    EXPECT_LT(before - aside(), 15);
    before = aside();
  }
  EXPECT_TRUE(IsUp());
  EXPECT_NEAR(before, 0, 0.1f);
}

TEST_F(HedgeTest, FourLanesTrimAllOfItAndTheCountMatchesTheView) {
  ASSERT_TRUE(Begin(kDay) && SendUp());
  const float end = Face().max.x - 0.15f;
  // The lanes lie at heights 2.6, 1.85, 1.1 and 0.35, and after this first trip to the right end
  // they run in alternating directions.
  SawTo({end, 2.6f});
  SawTo({0, 2.6f});
  float last = Here().x;
  // The stick is still held to the left from the last SawTo, so each of these frames must move him
  // on without another Steer.
  for (int frame = 0; frame < 30; ++frame) {
    Frames(1, 1 / 60.f);
    EXPECT_GT(last - Here().x, 0.01f) << "it drags the player along in jerks";
    last = Here().x;
  }
  SawTo({-end, 2.6f});
  SawTo({-end, 1.85f});
  SawTo({0.5f, 1.85f});
  KeepPicture("hedge_4_half");
  EXPECT_NEAR(TexelsCut(), Grid().InteractedCount(), Grid().CellTotalCount() / 15);
  for (const Vec2 goal : {Vec2(end, 1.85f), {end, 1.1f}, {-end, 1.1f}, {-end, 0.35f}, {end, 0.35f}})
    SawTo(goal);
  KeepPicture("hedge_4_low");
  EXPECT_GT(Step().progressPart1, 0.47f);
  EXPECT_NEAR(Here().x, Saw().x, 0.6f) << "the player has left the camera's view";
  for (const SceneObject* stack : Step().WaitCollectedItems) {
    EXPECT_LT(stack->Position().z, Face().min.z);
    EXPECT_GT(stack->Position().y, -0.1f);
  }
}

TEST_F(HedgeTest, TheSawStaysOnTheHedge) {
  ASSERT_TRUE(Begin(kDay));
  ASSERT_TRUE(WalkToHedge(-0.5f));
  ASSERT_TRUE(WalkToHedge(6.5f));
  ASSERT_TRUE(RunUntil(IsUp, 2));
  // Pushing for 400 frames into the top right and then the bottom right corner must leave the saw
  // at the face's edges, still 0.25 in front of it.
  for (const Vec2 direction : {Vec2(1, 1), Vec2(1, -1)}) {
    CutGrassData::electricity = kPlenty;
    for (int frame = 0; frame < 400; ++frame) Steer(direction);
    EXPECT_NEAR(Saw().x, Face().max.x, 0.3f);
    EXPECT_NEAR(Saw().y, direction.y > 0 ? Face().max.y : Face().min.y, 0.4f);
    EXPECT_NEAR(Saw().z, Face().min.z - 0.25f, 0.02f);
  }
}

TEST_F(HedgeTest, ItVibratesOnWhileAThumbTurnsBackAndEndsWithIt) {
  ASSERT_TRUE(Begin(kDay) && SendUp());
  CutGrassData::electricity = kPlenty;
  // Drops the vibrations of the rise, so that only the turns below are counted.
  logLines.clear();
  for (int turn = 0; turn < 12; ++turn) {
    for (int frame = 0; frame < 4; ++frame) Steer({turn % 2 == 0 ? 1 : -1, 0});
    LetGo();  // the stick reads 0
    Frames();
  }
  const auto isOne = [](const std::string& line) { return line.find("VibrateShort") != line.npos; };
  // A vibration that restarted on each of the 12 turns would log at least 12 lines, well outside
  // the allowed 6 to 8.
  EXPECT_NEAR(std::ranges::count_if(logLines, isOne), 7, 1) << "each new start may add one vibration";
  RunFor(1);
  logLines.clear();
  RunFor(1);
  EXPECT_FALSE(Logged("VibrateShort"));
}

TEST_F(HedgeTest, WithoutChargeItRunsDownAndStaysDownUntilTheCharger) {
  ASSERT_TRUE(Begin(kDay) && SendUp());
  // The stick stays held from here until LetGo, so full and drained speed are measured under the
  // same push.
  Steer({-1, 0});
  Frames(3);
  const float fullSpeed = Length(Cutter().SawRb->Velocity());
  CutGrassData::electricity = 0;
  RunFor(1);
  EXPECT_NEAR(Length(Cutter().SawRb->Velocity()), fullSpeed / 2, 0.1f);
  EXPECT_NEAR(Cutter().CutToolHead->Need<engine::ClipPlayer>()->speed, 0.5f, 0.05f);
  LetGo();
  ASSERT_TRUE(RunUntil([] { return !Player().isOutControll(); }, 2));
  EXPECT_FALSE(IsUp() || Sounds("刀片空转"));

  ASSERT_TRUE(WalkTo(Here() - kForward * 1.5f) && WalkTo({Here().x, 0, Face().min.z - 1.7f}));
  EXPECT_TRUE(Hints().ui_noPower->IsActive());
  EXPECT_TRUE(Sounds("低电量提示2"));
  EXPECT_FALSE(RunUntil(IsUp, 2));
  EXPECT_EQ(Step()._v, Charger());
  KeepPicture("hedge_5_empty");

  // Rising again proves that the visit to the charger refilled the trimmer.
  ASSERT_TRUE(WalkTo(Charger()) && SendUp());
  Frames(2);
  ASSERT_TRUE(TapOn("btn_back"));
  ASSERT_TRUE(RunUntil([] { return !IsUp(); }, 1));
  EXPECT_FALSE(RunUntil(IsUp, 2)) << "the player must step aside first";

  CutGrassData::electricity = 0;
  // The item in use is set only around the call below, so that it isn't still set while he waits
  // to go up.
  SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::快速回收;
  Step().UpgradeCapacity();
  SkillBuffManager::Instance()->CurrentUseItem = ESkillBuffType::None;
  EXPECT_TRUE(RunUntil(IsUp, 2)) << "after a skill, which also charges, he needn't step aside";
}

TEST_F(HedgeTest, TheArrowLeadsToTheFirstCutAndLaterOnlyWhenHeIsIdle) {
  ASSERT_TRUE(Begin(kDay));
  const Vec3 hedge = Container().NeedChild("草墙提示")->Position();
  ASSERT_TRUE(WalkTo(Here() + kForward));
  EXPECT_EQ(Step()._v, hedge);
  ASSERT_TRUE(SendUp());
  Cutter().ShouldReturnToWalkState = true;
  ASSERT_TRUE(RunUntil([] { return !IsUp(); }, 1));
  // Four idle seconds must not be enough, and six must be; a step away then cancels it again.
  RunFor(4);
  EXPECT_EQ(Step()._v, kZero);
  RunFor(2);
  EXPECT_EQ(Step()._v, hedge);
  ASSERT_TRUE(WalkTo(Here() - kForward));
  EXPECT_EQ(Step()._v, kZero);
}

TEST_F(HedgeTest, OnceAllIsCutNobodyIsSentToTheCharger) {
  ASSERT_TRUE(Begin(kDay) && WalkTo(Here() + kForward));
  CutGrassData::electricity = 0;
  Grid().SetAllInteracted();
  ASSERT_TRUE(WalkToHedge());
  EXPECT_FALSE(Hints().ui_noPower->IsActive() || Sounds("低电量提示2"));
}

TEST_F(HedgeTest, BehindTheSettingsTheSawRestsAndKeepsItsCharge) {
  ASSERT_TRUE(Begin(kDay) && SendUp());
  // The key stays held to the end of the test, so the saw must move on to the left by itself once
  // the settings are closed.
  HoldKey("a");
  RunFor(0.5f);
  Time::SetScale(0);
  Frames(2);
  EXPECT_FALSE(Sounds("割草墙") || Sounds("刀片空转")) << "the saw must be silent behind an advert";
  Time::SetScale(1);
  Frames(2);
  EXPECT_TRUE(Sounds("刀片空转"));
  ASSERT_TRUE(TapOn("gear"));
  RunFor(0.2f);
  const Vec3 place = Saw();
  const float charge = CutGrassData::electricity;
  RunFor(1);
  EXPECT_LT(Distance(Saw(), place), 0.001f);
  EXPECT_EQ(*CutGrassData::electricity, charge);
  EXPECT_FALSE(Sounds("刀片空转"));
  ASSERT_TRUE(TapOn("Panel_Setting/close"));
  RunFor(1);
  EXPECT_LT(Saw().x, place.x - 1);
  EXPECT_TRUE(Player().isOutControll());
}

TEST_F(HedgeTest, ADayThatEndsWithTheSawUpTakesItDown) {
  ASSERT_TRUE(Begin(kDay) && SendUp());
  Grid().SetAllInteracted();
  RunFor(0.2f);
  EXPECT_TRUE(UI::getView<View_Wall_Greenhold>()->btn_back->IsActive())
      << "on a finished hedge there must be a way back, even the first time";
  Step().Success();
  Frames(2);
  EXPECT_FALSE(IsUp() || Sounds("刀片空转"));
  RunFor(4);
  KeepPicture("hedge_6_result");
}

TEST_F(HedgeTest, ADayThatEndsWhileHeWaitsBelowTakesHisBarAway) {
  ASSERT_TRUE(Begin(kDay) && WalkToHedge());
  RunFor(0.2f);
  const SceneObject& bar = *Level().gameUI->FallBucketBar;
  // The bar must be seen first, or its absence at the end would prove nothing.
  ASSERT_TRUE(bar.IsActive());
  Step().Success();
  RunFor(1);
  EXPECT_FALSE(bar.IsActive()) << "it would cover the final view";
}

TEST_F(HedgeTest, ACutterThatIsCalledBackWhileItRisesComesDown) {
  ASSERT_TRUE(Begin(kDay));
  // Setting the flag starts the rise without the walk and the one-second wait. Three frames later
  // he is already out of control, and that is when he is called back.
  Cutter().IsPrepareToCut = true;
  Frames(3);
  ASSERT_TRUE(Player().isOutControll());
  Cutter().ShouldReturnToWalkState = true;
  EXPECT_TRUE(RunUntil([] { return !Player().isOutControll(); }, 1));
}

TEST_F(HedgeTest, ItStaysTrimmedOnLaterDays) {
  ASSERT_TRUE(Begin(kDay + 1));
  // Container() gives only the node of the current step, so the hedge of the day before is looked
  // up by its kind.
  const SceneObject& hedge = *Step().gardenLogic->NodeOf(EnumGameStepType::割草_草墙);
  EXPECT_TRUE(hedge.IsActive());
  EXPECT_FALSE(hedge.NeedChild("草墙提示")->IsActive());
  EXPECT_EQ(hedge.NeedChild(0)->Need<engine::Renderer>()->SharedMaterial()->GetFloat("_CutAll", 1), 0);
}

}  // namespace
