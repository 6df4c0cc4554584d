// Tests cleaning the pools of days 16 and 32.
#include <set>

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "engine/particles/particle_emitter.h"
#include "engine/physics/collider.h"
#include "engine/rope/rope.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/work/clean_pool/pool_cleaner.h"
#include "level/work/clean_pool/src_role_paint_swimming_pool.h"
#include "level/work/clean_pool/src_swimming_pool_obj.h"
#include "level/work/clean_pool/step_paint_swimming_pool.h"
#include "support/frame_budget.h"
#include "support/handwork_test.h"

namespace {

using enum ECleanSwimmingState;
using engine::Rope;

// Puts the player at a station, waits until the cleaning head is in the water, steers it with held
// keys and compares dirt, progress, tank and rope with the expected play. Arrive must load the day
// before the shortcuts of PoolTest can find the pool, and GoIn is the usual way in after it. While
// the state is Entered, the keys move the head and the player stands still. PoolOfDay repeats the
// checks of geometry and view for both days. The two constants index workAreas: from the far
// station "s" leads into the pool, from the near one "w".
constexpr int kFarMiddle = 0, kNearMiddle = 3;
constexpr float kLongestAlone = 600;  // seconds, for helpers with small tanks

class PoolTest : public HandworkTest {
 protected:
  static Step_PaintSwimmingPool& Pool() { return *Step().Need<Step_PaintSwimmingPool>(); }
  static Src_RolePaintSwimmingPool& Worker() { return *Player().Need<Src_RolePaintSwimmingPool>(); }
  static ECleanSwimmingState State() { return Worker().cleanSwimmingState; }
  static Vec3 Head() { return Player().roleToolsField->poolCleanerHeadObj->Position(); }
  static Bounds Water() { return Pool().src_SwimmingPoolObj->floor->Need<engine::Renderer>()->WorldBounds(); }
  // The alpha count is the dirt that is left, so the clean share is the remainder: 16 dirty texels
  // of 64 would give 0.75.
  static float CleanShare() {
    const auto mask = Pool().src_SwimmingPoolObj->pool_dirtyPlane->Need<engine::Paintable>()->Count();
    return 1 - ShareOf(mask.a, mask.total);
  }

  // Looks only below the stop station that belongs to the player, so signs at other stations don't
  // count.
  static bool Shows(std::string_view partOfStation) {
    return Pool().StopStationOf(&Player())->NeedInChildren(partOfStation)->IsActive();
  }
  // The whole pool fills 64 units, as the test of the full tank shows, so a tank of 100 can't run
  // full before the pool is clean. The capacity must be written before UpgradeCapacity, or the
  // step would work with the old value.
  static void GiveLargeTank() {
    Player().capacity = 100;
    Step().UpgradeCapacity();
  }
  // Gives up after two seconds and returns false, which some tests use to show that a station
  // refuses him. The index must exist, since at() throws beyond the end.
  [[nodiscard]] bool GoIn(int station) {
    StandAt(Pool().workAreas.at(station)->Position());
    return RunUntil([] { return State() == Entered; }, 2);
  }
};

TEST_F(PoolTest, TheArrowDoesntFlickerBetweenTwoStations) {
  ASSERT_TRUE(Arrive(16));
  const Vec3 one = Pool().GetNearestAreaObj(Player().Object()->Position())->Position();
  // The nearest station to a point five units to the right is taken as the neighbour.
  SceneObject* const other = Pool().GetNearestAreaObj(one + kRight * 5.f);
  // Stands him at a share of the way between the stations, one unit back from their line, and
  // gives the arrow two frames to choose its target.
  const auto pointsAt = [&](float share) {
    StandAt(Lerp(one, other->Position(), share) - kForward);
    Frames(2);
    return Player().ArrowTargetTrans->Position().x;
  };
  const float first = pointsAt(0.47f);
  // At 0.53 the neighbour is already a little nearer, yet the arrow must keep its first target.
  // Only a clear lead, as at 0.7, may switch it; otherwise it would flip with each small step
  // around the middle.
  EXPECT_EQ(pointsAt(0.53f), first);
  EXPECT_NE(pointsAt(0.7f), first);
}

TEST_F(PoolTest, GoingHomeWhileHeHoldsStillAtAStationIsNoError) {
  ASSERT_TRUE(Arrive(16));
  Hud().CloseGame();
  RunFor(1.2f);
  StandAt(Pool().workAreas.at(kNearMiddle)->Position());  // its bar is still filling when the level ends
  ASSERT_TRUE(ComeHome());
}

// The parameter is the number of the day.
class PoolOfDay : public PoolTest, public testing::WithParamInterface<int> {};

TEST_P(PoolOfDay, EveryWorkStationLiesAtTheEdgeWithItsStopStationInTheWaterBeforeIt) {
  ASSERT_TRUE(Arrive(GetParam()));
  ASSERT_EQ(Pool().workAreas.size(), GetParam() == 16 ? 38 : 44);
  ASSERT_EQ(Pool().stopWorkAreas.size(), Pool().workAreas.size());
  // The signed distance from the edge of the water: positive outside, negative inside. With half
  // extents of 5, a place at x 6 and z 0 from the centre gives max(1, -5) = 1, and one at x 4
  // gives -1.
  const auto outside = [](Vec3 place) {
    const Vec3 beyond = glm::abs(place - Water().Centre()) - Water().Extents();
    return std::max(beyond.x, beyond.z);
  };
  // Both lists are read with one index, so they must keep the same order.
  for (size_t i = 0; i < Pool().workAreas.size(); ++i) {
    const Vec3 work = Pool().workAreas[i]->Position(), stop = Pool().stopWorkAreas[i]->Position();
    SCOPED_TRACE(Pool().workAreas[i]->name);
    EXPECT_NEAR(outside(work), 1, 0.01f);
    EXPECT_NEAR(outside(stop), -1, 0.01f);
    // Straight across the edge the two are 2 apart. Around a corner they differ by 2 on both axes,
    // which makes 2.83, so 2.9 admits corners but no mismatched pair further off.
    EXPECT_LT(Length(Flat(work - stop)), 2.9f);
  }
}

TEST_P(PoolOfDay, TheHeadFollowsTheStickIntoEveryCornerAndNeverLeavesTheWater) {
  ASSERT_TRUE(Arrive(GetParam()));
  // With a small tank the brush would stop before it had been in all the corners.
  GiveLargeTank();
  ASSERT_TRUE(GoIn(kFarMiddle));
  const Vec3 feet = Player().Object()->Position(), landed = Head();
  // The order matters: from the middle of the far edge the head goes left, near, right and far
  // along the walls, and so passes through all four corners.
  const std::pair<const char*, Vec3> pushes[] = {
      {"a", -kRight}, {"s", -kForward}, {"d", kRight}, {"w", kForward}};
  for (const auto& [key, direction] : pushes) {
    const Vec3 from = Head();
    HoldKey(key);
    RunFor(0.5f);
    // Half a second is short enough that no wall has stopped the head yet, so the way it made
    // measures its speed.
    EXPECT_NEAR(glm::dot(Head() - from, direction), 0.5f * Player().moveSpeed, 0.2f) << key;
    RunFor(3.2f);
    ReleaseKey(key);
    // The head stops 0.42 short of the wall. The x extent serves for both axes, so this also
    // relies on a square pool.
    EXPECT_NEAR(glm::dot(Head() - Water().Centre(), direction), Water().Extents().x - 0.42f, 0.01f) << key;
    EXPECT_FLOAT_EQ(Head().y, landed.y);
  }
  // The keys must have moved only the head.
  EXPECT_LT(Distance(Player().Object()->Position(), feet), 0.001f);
  const JudgeInteractionUseCell& grid = *Step().stepJudgeInteractionUseCellList.at(0);
  // Three corners of the grid that counts progress; the painted mask is then compared with that
  // progress, because the two are kept separately.
  EXPECT_TRUE(grid.IsInteracted(0, 0));
  EXPECT_TRUE(grid.IsInteracted(0, 59));
  EXPECT_TRUE(grid.IsInteracted(59, 59));
  EXPECT_NEAR(CleanShare(), Step().progress, 0.02f);
}

TEST_P(PoolOfDay, WorkerAndHeadStayInViewHoweverFarApart) {
  ASSERT_TRUE(Arrive(GetParam()));
  GiveLargeTank();
  // Several stations can share the smallest x, so a hundredth of z breaks the tie: at equal x, z
  // -5 adds -0.05 and z 5 adds 0.05, and the nearer one wins.
  const auto leftmost = std::ranges::min_element(Pool().workAreas, {}, [](const Ref<SceneObject>& area) {
    return area->Position().x + area->Position().z / 100;
  });
  ASSERT_TRUE(GoIn(static_cast<int>(leftmost - Pool().workAreas.begin())));
  const FrameBudget budget;
  // From the left edge the head crosses to the right, then goes to the far side and back left,
  // which brings it far from the player in different directions.
  for (const char* key : {"d", "w", "a"}) {
    Walk(key, 3.7f);
    for (const Vec3 place : {Head(), Player().Object()->Position()}) {
      // Dividing by the screen size gives shares from 0 to 1, so x may lie between 0.04 and 0.96.
      const Vec2 seen = Vec2(engine::Camera::Main()->WorldToScreen(place)) / engine::Screen::Size();
      EXPECT_NEAR(seen.x, 0.5f, 0.46f) << key;
      EXPECT_GT(seen.y, 0.1f) << key;
      EXPECT_LT(seen.y, 0.61f) << key << ", under the finish button";
    }
    KeepPicture(Concat("pool_apart_", GetParam(), key));
  }
}

INSTANTIATE_TEST_SUITE_P(Days, PoolOfDay, testing::Values(16, 32));

TEST_F(PoolTest, OnlyHoldingStillTakesTheHeadInAndOut) {
  ASSERT_TRUE(Arrive(16));
  StandAt(Pool().workAreas[kNearMiddle]->Position() - kForward);
  Walk("w", 1.5f);
  EXPECT_EQ(State(), Exited);
  EXPECT_LT(Player().Object()->Position().z, Water().min.z) << "the player walked on the water";
  // Standing still for a moment must show the bar, well before the head goes in.
  RunFor(0.3f);
  EXPECT_TRUE(Hud().FallBucketBar->IsActive());
  ASSERT_TRUE(RunUntil([] { return State() == Entered; }, 1.4f));
  RunFor(2);
  EXPECT_EQ(State(), Entered) << "the head came out right after it had gone in";

  Walk("w", 1);
  // Away from the stop station, holding still must not bring the head out.
  RunFor(1);
  EXPECT_EQ(State(), Entered);
  // This leads the head back to where it went in; there, holding still ends the work.
  Walk("s", 1);
  ASSERT_TRUE(RunUntil([] { return State() == Exited; }, 1.4f));
  EXPECT_FALSE(Player().isOutControll());
  EXPECT_FALSE(Player().roleToolsField->ropeObj->IsActive());
  EXPECT_LT(Distance(Head(), Player().Object()->Position()), 1.6f);
  RunFor(2);
  EXPECT_EQ(State(), Exited) << "the player must step away before it goes in again";
  Walk("s", 0.5f);
  EXPECT_TRUE(GoIn(kNearMiddle));
}

TEST_F(PoolTest, TheBrushIsSolidOnlyInTheWaterOnFootAndOnTheCart) {
  ASSERT_TRUE(Arrive(16));
  // Reads the field at each call, so the brush that is in use after mounting the cart is the one
  // examined.
  const auto sphere = [] { return Player().roleToolsField->paintToolPool->Need<engine::SphereCollider>(); };
  for (const bool rides : {false, true}) {
    SCOPED_TRACE(rides ? "on the cart" : "on foot");
    if (rides) MountCart();
    StandAt(Step().doorPosition - kForward * 2.f);
    EXPECT_FALSE(sphere()->IsEnabled());
    ASSERT_TRUE(GoIn(kNearMiddle));
    EXPECT_TRUE(sphere()->IsEnabled());
    Walk("w", 1);
    Walk("s", 1);
    ASSERT_TRUE(RunUntil([] { return State() == Exited; }, 3));
    EXPECT_FALSE(sphere()->IsEnabled());
  }
}

TEST_F(PoolTest, AFullTankStopsTheBrushUntilItIsEmptiedAtTheCan) {
  ASSERT_TRUE(Arrive(16));
  // Nine of the 64 units make about 0.14 of the progress, which is checked below once the head is
  // out.
  Player().capacity = 9;
  Step().UpgradeCapacity();
  ASSERT_TRUE(GoIn(kNearMiddle));
  Frames();
  EXPECT_EQ(Worker().cleaner->LightColour(), "green");
  Walk("w", 1.2f);
  EXPECT_EQ(Worker().cleaner->LightColour(), "yellow");
  Walk("w", 1.4f);
  EXPECT_EQ(Worker().cleaner->LightColour(), "red");
  EXPECT_TRUE(Hud().isShownRoleHeadInfo());
  RunFor(2);
  KeepPicture("clean_pool_full");
  HoldKey("s");
  // The key stays down here, so it can't be the holding still that ends the work. Another state
  // lies between Entered and Exited, hence the second wait.
  ASSERT_TRUE(RunUntil([] { return State() != Entered; }, 3)) << "with a full tank he needn't hold still";
  ReleaseKey("s");
  ASSERT_TRUE(RunUntil([] { return State() == Exited; }, 1));
  EXPECT_NEAR(Step().progress * 64, 9, 0.3f);
  // A full tank must also refuse a new start, even at another station.
  EXPECT_FALSE(GoIn(kFarMiddle));

  const float progress = Step().progress;
  StandAt(Step().toolsTriggerArea->Position() - kForward * 0.3f);
  RunFor(0.7f);
  KeepPicture("clean_pool_can");
  RunFor(0.5f);
  EXPECT_EQ(Player().roleToolsField->poolDirtyWaterObj->LocalScale(), kZero);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());
  EXPECT_TRUE(Hud().SkillBuffPopup->IsActive());
  // Emptying the tank must neither add to the progress nor take from it.
  EXPECT_EQ(Step().progress, progress);
  EXPECT_TRUE(GoIn(kFarMiddle));
}

TEST_F(PoolTest, WithAFullTankAPullTowardsHimselfOrTheCanBringsTheHeadBack) {
  struct Row {
    int station;
    const char *work, *pull;
    bool isBack;
  };
  // The first row pushes away from both player and can and must change nothing. In the last one
  // "s" leads away from the player at the far edge but towards the can, so it counts as a pull
  // back.
  for (const Row& row : {Row{kNearMiddle, "w", "w", false}, Row{kNearMiddle, "w", "s", true},
                         Row{kNearMiddle, "d", "a", true}, Row{kFarMiddle, "s", "s", true}}) {
    SCOPED_TRACE(Concat(row.station, row.work, row.pull));
    Relaunch();
    // The log must hold this launch only, or the count of day starts below would include the
    // earlier rows.
    logLines.clear();
    ASSERT_TRUE(Arrive(16));
    Player().capacity = 4;
    Step().UpgradeCapacity();
    ASSERT_TRUE(GoIn(row.station));
    EXPECT_FALSE(Shows("call"));
    HoldKey(row.work);
    ASSERT_TRUE(RunUntil([] { return Worker().IsFull(); }, 3));
    ReleaseKey(row.work);
    RunFor(1);
    EXPECT_EQ(State(), Entered);
    EXPECT_TRUE(Shows("call"));
    EXPECT_TRUE(Hud().isOperateTipsShow()) << "the hint must show the way out";
    EXPECT_EQ(TimesLogged("on_lv_start>>"), 1) << "no hint may start the day again";
    HoldKey(row.pull);
    // The result of the wait is compared with the row, so the first row passes only if the head
    // stays in for the full 2.5 seconds.
    EXPECT_EQ(RunUntil([] { return State() == Exited; }, 2.5f), row.isBack);
    ReleaseKey(row.pull);
    EXPECT_EQ(Hud().isOperateTipsShow(), !row.isBack);
  }
}

TEST_F(PoolTest, TheRopeHangsFromRodToHeadGlidesAndComesToRest) {
  ASSERT_TRUE(Arrive(16));
  GiveLargeTank();
  const Rope& rope = *Player().roleToolsField->ropeCursor->Need<Rope>();
  const auto middle = [&] { return rope.Point(Rope::kLinks / 2); };
  StandAt(Pool().workAreas.at(kFarMiddle)->Position());
  // The check runs inside the condition and so covers the whole turn, not just its end. For ends 2
  // apart, the middle may stray 0.6 sideways.
  ASSERT_TRUE(RunUntil(
      [&] {
        const Vec3 from = rope.Point(0), to = rope.Point(Rope::kLinks);
        EXPECT_LT(Length(Flat(middle() - Lerp(from, to, 0.5f))), Distance(from, to) / 4 + 0.1f)
            << "it hangs in his face while he turns to the pool";
        return State() == Entered;
      },
      2));
  Walk("s", 1.6f);
  HoldKey("a");
  RunFor(0.2f);
  const Vec3 start = middle();
  Frames();
  // The way made in one frame is the measure. Comparing it with that of the next frame finds jerks
  // that a check of the position alone would miss.
  Vec3 place = middle(), step = place - start;
  for (int frame = 0; frame < 30; ++frame) {
    Frames();
    const Vec3 next = middle() - place;
    place = middle();
    EXPECT_LT(Distance(step, next), 0.005f) << "it jerks in frame " << frame;
    step = next;
  }
  KeepPicture("clean_pool_rope");
  EXPECT_TRUE(Player().roleToolsField->poolCleanerParticleObj->IsActive());
  // The head moves towards negative x, so a trailing middle has a greater x than the midpoint of
  // the two ends.
  EXPECT_GT(middle().x, (rope.Point(0).x + rope.Point(Rope::kLinks).x) / 2 + 0.1f)
      << "the rope must trail behind the head";
  ReleaseKey("a");
  RunFor(4);
  EXPECT_FALSE(Player().roleToolsField->poolCleanerParticleObj->IsActive());
  const Vec3 chord = (rope.Point(0) + rope.Point(Rope::kLinks)) / 2.f;
  // At rest the middle must hang under the midpoint of the ends, at least 0.2 lower but still
  // above the head.
  EXPECT_LT(Length(Flat(middle() - chord)), 0.07f);
  EXPECT_LT(middle().y, chord.y - 0.2f);
  EXPECT_GT(middle().y, Head().y);
  EXPECT_LT(Distance(rope.Point(Rope::kLinks), Head()), 0.5f);
  EXPECT_LT(Length(Flat(rope.Point(0) - Player().Object()->Position())), 1.2f);
}

TEST_F(PoolTest, TheAdvancedCleanerWashesARoundPatchAndTheCartBringsTheHeadBack) {
  ASSERT_TRUE(Arrive(16));
  GiveLargeTank();
  ASSERT_TRUE(GoIn(kNearMiddle));
  Walk("w", 1);
  const float progress = Step().progress;
  TakeProp(EItemsType::高级清洁泳池);
  RunFor(0.4f);
  const Ref<SceneObject> glitter = Player().roleToolsField->KuoDaParticle;
  EXPECT_GT(glitter->Need<engine::ParticleEmitter>()->LiveCount(), 10);
  EXPECT_LT(Length(Flat(glitter->Position() - Head())), 0.1f);
  KeepPicture("clean_pool_wave");
  RunFor(0.3f);
  EXPECT_FALSE(glitter->IsActive());
  // The patch must be worth more than 2.5 of the 64 units, about 0.04 of the progress.
  EXPECT_GT((Step().progress - progress) * 64, 2.5f);
  EXPECT_NEAR(CleanShare(), Step().progress, 0.02f);

  const float used = Worker().UsedRatio();
  MountCart();
  EXPECT_EQ(State(), Exited);
  EXPECT_FALSE(Player().isOutControll());
  // Mounting the cart brings the head back but must not empty the tank.
  EXPECT_NEAR(Worker().UsedRatio(), used, 1e-5f);
  StandAt(Step().doorPosition - kForward * 2.f);
  GiveLargeTank();
  ASSERT_TRUE(GoIn(kFarMiddle));
  Walk("s", 0.5f);
  KeepPicture("clean_pool_cart");
  EXPECT_GT(Worker().UsedRatio(), used + 0.03f);
}

TEST_F(PoolTest, ThePartySharesTheStationsFinishesAloneAndComesOutOfTheWater) {
  ASSERT_TRUE(OpenDay(32, Party::Everybody));
  ASSERT_TRUE(MeetOwner());
  Walk("a", 0.1f);
  ASSERT_TRUE(WorkUntil(
      [] {
        std::set<int> stations;
        // insert reports false for a station that is there already, so two workers at one station
        // fail here, whenever the condition is polled.
        for (const auto& [id, station] : Pool().usedWorkAreaDic) EXPECT_TRUE(stations.insert(station).second);
        return Step().IsMainBarProgress100();
      },
      kLongestAlone))
      << Where();
  const auto isEmptied = [](const Ref<Src_PlayerControl>& role) {
    return role->Need<Src_RolePaintSwimmingPool>()->UsedRatio() == 0;
  };
  // Progress is full before the workers are done: they must still empty their tanks and give up
  // their stations.
  const auto isOver = [&] {
    return std::ranges::all_of(Player().listPlayerAndEmployee, isEmptied) && Pool().usedWorkAreaDic.empty();
  };
  EXPECT_TRUE(WorkUntil(isOver, 25));
}

TEST_F(PoolTest, TheTestersButtonSetsHimToWorkBeforeHisFirstStep) {
  GameConfig::buildTypeOfRun = EBuildType::AutoTest;
  ASSERT_TRUE(Arrive(16));
  GameData::isSoundOn = false;  // or the Watcher would report that this button is silent
  ASSERT_TRUE(TapOn("测试AI"));
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }, 30)) << Where();
}

TEST_F(PoolTest, AHeadOnItsWayBackLiftsNobody) {
  ASSERT_TRUE(Arrive(16) && GoIn(kFarMiddle));
  Worker().cleaner->StartRoutine(Worker().cleaner->Raise());
  // No frame is run after the routine starts, so the collider must be off from its very beginning.
  EXPECT_FALSE(Player().roleToolsField->paintToolPool->Need<engine::SphereCollider>()->IsEnabled());
}

TEST_F(PoolTest, TheDayCanBeBegunAnewFromAStation) {
  GameConfig::buildTypeOfRun = EBuildType::Test;
  ASSERT_TRUE(Arrive(16) && GoIn(kFarMiddle));
  MainGameScene::mayStartAlone = true;
  Level().Restart();
  // The instance is tested first, so that the level is not asked for its step while no manager
  // exists.
  EXPECT_TRUE(RunUntil([] { return PlayManager::instance && Level().currentStepClass; }, kMaxLoadSeconds));
}

TEST_F(PoolTest, ANewRankTakesTheHeadsPlaceInTheWater) {
  ASSERT_TRUE(Arrive(16));
  ASSERT_TRUE(GoIn(kFarMiddle));
  for (const int rank : {2, 3}) {
    const Vec3 place = Head();
    const Ref<SceneObject> old = Player().roleToolsField->poolCleanerHeadObj;
    const std::string folder = "Assets/Game/ArtAsset/人物工具/清洁泳池_拖把/泳池清洁机_";
    // For rank 2 the names end in "lv2.prefab" and "Bag_lv2.prefab". The model is replaced first,
    // then the fields are bound to it, and only then does the step take up the new tools.
    Player().roleToolsLogic->UpgradeToolsModel(EToolsType::泳池清洁器, Concat(folder, "lv", rank, ".prefab"),
                                               Concat(folder, "Bag_lv", rank, ".prefab"));
    Player().roleToolsField->BindFieldTools(Player().roleToolsLogic);
    Step().UpgradeTools();
    // The reference turns false once the old head is destroyed, so no second head can be left in
    // the water.
    EXPECT_FALSE(old);
    EXPECT_LT(Distance(Head(), place), 0.001f);
    const float progress = Step().progress;
    Walk("s", 0.7f);
    KeepPicture(Concat("clean_pool_rank_", rank));
    EXPECT_GT(Step().progress, progress);
  }
}

}  // namespace
