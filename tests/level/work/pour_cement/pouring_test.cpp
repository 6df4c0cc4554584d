// Tests pouring cement on the floors of days 15 and 31.
#include "engine/assets/content.h"
#include "engine/audio/mixer.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/role_tools_data.h"
#include "level/work/pour_cement/src_role_paint_pouring_cement.h"
#include "level/work/pour_cement/src_target_paint.h"
#include "level/work/pour_cement/step_paint_pouring_cement.h"
#include "support/handwork_test.h"

namespace {

// Fixture for the pouring tests. Its static helpers look up the bucket, tools and floor again
// through Player() and Step() at each call, so nothing is cached from before a day was opened.
class PouringTest : public HandworkTest {
 protected:
  static Src_RolePaintPouringCement& Bucket() { return *Player().Need<Src_RolePaintPouringCement>(); }
  // Runs from 1 for a full bucket to 0 for an empty one, whatever the capacity. Multiplying by the
  // capacity gives the cement that is left.
  static float Fullness() { return Bucket().m_curRemainFallRatio / Bucket().m_totalFallRatio(); }
  static float Radius() { return Player().roleToolsField->paintToolBucket->radius; }
  static bool IsRunning() { return Player().roleToolsField->bucketWaterObj->IsActive(); }
  // Counts the covered texels in the mask of the first floor only. It bypasses the step's own
  // progress, so the two can be checked against each other.
  static float PaintedShare() {
    const Src_TargetPaint& floor = *Step().Need<Step_PaintPouringCement>()->renderPaint.at(0);
    const engine::Paintable::Counts mask = floor.objPaint->Need<engine::Paintable>()->Count();
    return ShareOf(mask.a, mask.total);
  }

  // Starts at z = -3.6, which is just indoors, and walks towards the back wall. The lane must be
  // unpoured for the bucket to lose anything.
  void PourLane(float x) {
    StandAt({x, 0, -3.6f});
    Walk("w", 3.2f);
  }
};

TEST_F(PouringTest, TheBucketPoursOnlyIndoorsAndTheCountMatchesTheView) {
  ASSERT_TRUE(Arrive(15));
  // The capacity must be set before UpgradeCapacity(), which also fills the bucket. The use of
  // cement below is then measured from a full 16.
  Player().capacity = 16;
  Step().UpgradeCapacity();
  StandAt({3, 0, -4.6f});  // the bucket's brush reaches through the wall
  RunFor(0.5f);
  EXPECT_EQ(Step().progress, 0);
  EXPECT_FALSE(IsRunning());

  StandAt({0, 0, -3.6f});
  EXPECT_TRUE(IsRunning());
  EXPECT_TRUE(std::ranges::any_of(engine::Mixer::Audible(), [](const engine::AudibleSound& sound) {
    return sound.name.find("倒水泥") != std::string::npos;
  }));
  Walk("w", 2.4f);
  EXPECT_EQ(Radius(), Bucket().m_initFallRadius);
  EXPECT_GT(Step().progress, 0.1f);
  EXPECT_NEAR(PaintedShare(), Step().progress, 0.012f);
  // Cement used and floor covered are compared in the same unit of area. At a progress of 0.1, 0.1
  // * 64 = 6.4 units are covered, so the bucket must be down to 0.6: (1 - 0.6) * 16 = 6.4.
  EXPECT_NEAR((1 - Fullness()) * Player().capacity, Step().progress * 64, 0.01f);

  const float before = Fullness();
  // Goes back to the start of the lane just poured and walks for a shorter time than before, so
  // the brush stays on covered floor.
  StandAt({0, 0, -3.6f});
  Walk("w", 1);
  EXPECT_NEAR(Fullness(), before, 0.02f) << "a finished floor must take no cement";
  StandAt(Step().toolsTriggerArea->Position() - kForward * 0.3f);
  EXPECT_EQ(Fullness(), 1) << "a bucket that isn't empty must be filled up, too";
}

TEST_F(PouringTest, APuddleSpreadsEverMoreSlowlyToItsLimitAndRunsAgainOnTheMove) {
  ASSERT_TRUE(Arrive(15));
  StandAt(kZero);
  RunFor(0.15f);
  // The starting growth of 1 is only an upper bound that lets the first round pass. After that,
  // the radius gained in one round must be smaller than in the round before.
  float radius = Radius(), growth = 1;
  for (int i = 0; i < 3; ++i) {
    RunFor(0.1f);
    const float grown = Radius() - radius;
    EXPECT_GT(grown, 0.02f);
    EXPECT_LT(grown, growth);
    radius = Radius();
    growth = grown;
  }
  KeepPicture("pour_cement_puddle");
  RunFor(1.5f);
  // At the largest radius the flow has to stop by itself, although the player still stands on the
  // spot and the bucket isn't empty.
  EXPECT_EQ(Radius(), Bucket().fallDiffuseMaxRadius);
  EXPECT_FALSE(IsRunning());
  const float progress = Step().progress;
  // A puddle is a circle, so the covered area must be about pi * r * r.
  EXPECT_NEAR(progress * 64, 3.14f * Radius() * Radius(), 0.3f);

  Walk("s", 1.4f);
  KeepPicture("pour_cement_walk");
  // A gain of 0.02 is 1.28 units of area, so moving on must have started the flow again.
  EXPECT_GT(Step().progress, progress + 0.02f);
}

TEST_F(PouringTest, TheRoomBehindTakesCementOnceTheFrontOneIsDone) {
  const std::string layout = "Assets/Game/ArtAsset/房间_关卡/Garden/GD_1_4.asset";
  std::string text = engine::ReadContent(layout).value();
  // The match begins at the end of the last house entry, so adding 2 steps over its two closing
  // braces. The new entry lands inside the list, behind the first one. The layout must be changed
  // before Arrive() opens the day.
  text.insert(text.find("}}],") + 2, R"(, {"houseData": {"houseSize": [4, 0, 4], "houseSide": "Back"}})");
  engine::SetContent(layout, text);
  ASSERT_TRUE(Arrive(15));
  // Completes the front room in its grid without pouring. The player then stands in the middle of
  // the second room, and at(1) throws if the changed layout didn't produce one.
  Step().stepJudgeInteractionUseCellList.at(0)->SetAllInteracted();
  StandAt(Level().levelLogic.at(1)->roomCenterPos);
  RunFor(0.5f);
  EXPECT_TRUE(IsRunning());
}

TEST_F(PouringTest, CoinsFlyOnceASecond) {
  ASSERT_TRUE(Arrive(15));
  StandAt({0, 0, -3.6f});
  int payments = 0, gold = GoldManager::instance->levelGetGold;
  HoldKey("w");
  // Runs three seconds of game time frame by frame. A payment is a frame in which the gold differs
  // from the frame before, so several coins booked in one frame count once.
  for (int frame = 0; frame < 3 / kFrame; ++frame) {
    Frames();
    if (GoldManager::instance->levelGetGold != gold) ++payments;
    gold = GoldManager::instance->levelGetGold;
  }
  ReleaseKey("w");
  EXPECT_GE(payments, 2);
  EXPECT_LE(payments, 3);
}

TEST_F(PouringTest, PouringDoesntFlickerOnTheThreshold) {
  ASSERT_TRUE(Arrive(15));
  bool hasRun = false;
  for (int step = 0; step < 20; ++step) {  // the Watcher reports any flicker
    StandAt({0, 0, step % 2 == 0 ? -3.6f : -4.6f});
    RunFor(0.1f);
    // Without this the test would also pass if the bucket never poured at all.
    hasRun |= IsRunning();
  }
  EXPECT_TRUE(hasRun);
}

TEST_F(PouringTest, AnEmptyBucketIsFilledAtTheSacksOrByAnUpgrade) {
  ASSERT_TRUE(Arrive(15));
  // Two lanes are enough to empty the bucket. The covered area must then equal one capacity, so no
  // cement is lost or gained on the way.
  for (const float x : {-3.f, -1.f}) PourLane(x);
  EXPECT_EQ(Fullness(), 0);
  EXPECT_NEAR(Step().progress * 64, Player().capacity, 0.3f);
  EXPECT_TRUE(Hud().emptyTip->IsActive());
  EXPECT_FALSE(Player().roleToolsField->cementInBucketObj->IsActive());

  // Stands outside the door with an empty bucket, away from the sacks, so that the arrow has
  // somewhere to lead.
  StandAt(Step().doorPosition - kForward);
  RunFor(0.6f);
  EXPECT_TRUE(Player().ArrowTargetTrans->IsActive()) << "the arrow must show the way to the sacks";
  StandAt(Step().toolsTriggerArea->Position() - kForward * 0.3f);
  RunFor(0.6f);
  KeepPicture("pour_cement_sacks");
  EXPECT_EQ(Fullness(), 1);
  EXPECT_EQ(Hud().FallBucketProgress(), 1);
  EXPECT_FALSE(Hud().isShownRoleHeadInfo());

  // Uses a lane away from x = -3 and -1, because floor that is already covered would take no
  // cement. The bucket must be under half full, or the refill by the upgrade would prove nothing.
  PourLane(2);
  ASSERT_LT(Fullness(), 0.5f);
  Step().UpgradeCapacity();
  EXPECT_EQ(Fullness(), 1);
}

TEST_F(PouringTest, TheArrowOnlyLeadsAnIdlePlayerToTheLastSpots) {
  ASSERT_TRUE(Arrive(15));
  JudgeInteractionUseCell& grid = *Step().stepJudgeInteractionUseCellList.at(0);
  StandAt({0, 0, -3});
  // The second round continues from the progress of the first, which isn't reset. At half progress
  // an idle player gets no arrow; just above autoGuideProgress he must get one.
  for (const auto& [progress, isLed] : {std::pair{0.5f, false}, {Step().autoGuideProgress + 0.1f, true}}) {
    // Fills the grid directly from the player's place, so progress rises while he stands still and
    // stays idle.
    while (Step().GetProgress() < progress)
      grid.SetInteracted(grid.GetClosestPos(Player().Object()->Position()), 0.5f, 1);
    Step().UpdateProgressBar();
    RunFor(Step().guideIntervalTime + 1.5f);
    EXPECT_EQ(Player().ArrowTrans->IsActive(), isLed) << "the arrow, " << Where();
  }
}

TEST_F(PouringTest, ADogPoursFromABucketInItsMouthAndFetchesMore) {
  ASSERT_TRUE(OpenDay(31, Party::Everybody));
  ASSERT_TRUE(MeetOwner());
  Walk("s", 0.1f);
  const Ref<Src_PlayerControl> dog = Player().listEmployee.back();
  const auto poured = [&] {
    // The dog's share of the grid times the whole area gives the area it poured itself, in the
    // unit of its capacity.
    return Step().stepJudgeInteractionUseCellList.at(0)->GetBelongPercent(dog->ID) * Step().totalArea;
  };
  ASSERT_TRUE(WorkUntil([&] { return poured() > dog->capacity / 2; }, 10));
  KeepPicture("pour_cement_dogs");
  EXPECT_TRUE(dog->roleToolsField->bucketWaterObj->IsActive());
  // More than one capacity can't come from a single bucket. With a capacity of 10, passing 10.5
  // proves that the dog went to fetch more.
  EXPECT_TRUE(WorkUntil([&] { return poured() > dog->capacity + 0.5f; }, 20));
}

TEST_F(PouringTest, OnceAllIsPouredHelpersWaitOutside) {
  ASSERT_TRUE(OpenDay(15, Party::Everybody));
  ASSERT_TRUE(MeetOwner());
  Walk("s", 0.1f);
  ASSERT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); }));
  // Helpers may still be inside when the bar reaches its end, so they get some time to walk out.
  EXPECT_TRUE(WorkUntil(
      [] {
        return std::ranges::none_of(Player().listEmployee,
                                    [](const auto& role) { return Step().IsRoleInRoom(role); });
      },
      10));
  KeepPicture("pour_cement_done");
}

TEST_F(PouringTest, TheCartPoursTooAndAnEarlyFinishFillsTheFloorButPaysOnlyForTheWork) {
  ASSERT_TRUE(Arrive(31));
  MountCart();
  StandAt({0, 0, -2});
  Walk("w", 1);
  ASSERT_GT(Step().progress, 0.05f);
  ASSERT_TRUE(PressFinish());
  // The early finish has to cover the rest of the floor quickly, since walking for 1 poured only a
  // small part of it.
  EXPECT_TRUE(RunUntil([] { return PaintedShare() == 1; }, 1));
  // The pay follows the progress and not the floor, which is fully covered by now. A difference of
  // 1 is allowed.
  EXPECT_NEAR(GoldManager::instance->levelGetGold, Pay() * Step().GetProgress(), 1);
  EXPECT_FALSE(IsRunning());
}

}  // namespace
