// Whole days at the hedge and the shrubs. Tests for every kind of work are in tests/play/every_kind_test.cpp.
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/grass/cut_grass_data.h"
#include "support/day_test.h"

namespace {

class LargeTrimmingDay : public DayTest, public testing::WithParamInterface<std::tuple<int, int>> {};

TEST_P(LargeTrimmingDay, EveryStackFallsWhereItCanBeFetched) {
  const auto [day, seed] = GetParam();
  ASSERT_TRUE(OpenDay(day));
  // Seeding after the day has opened makes the random draws of the work repeatable, whatever the
  // opening has drawn.
  Random::Seed(seed);
  TakeTheStick();
  EXPECT_TRUE(WorkUntil([] { return Step().IsMainBarProgress100(); })) << Where();
}
INSTANTIATE_TEST_SUITE_P(DaysAndSeeds, LargeTrimmingDay,
                         testing::Combine(testing::Values(19, 24), testing::Range(2, 5)));

class TrimmingDay : public DayTest, public testing::WithParamInterface<int> {};

TEST_P(TrimmingDay, TheAutomaticRunFetchesMoreCharge) {
  ASSERT_TRUE(OpenDay(GetParam()));
  LetHimWork();
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.05f; }));
  // The charge goes only once work is under way, so the automatic run must break off for the
  // charger and come back.
  CutGrassData::electricity = 0;
  EXPECT_TRUE(WorkUntilFinishShows()) << Where();
}

INSTANTIATE_TEST_SUITE_P(ShrubsAndHedge, TrimmingDay, testing::Values(4, 7));

TEST_F(DayTest, BetweenTwoBitesAtTheShrubsCameraMotorAndPoseStayAsTheyAre) {
  ASSERT_TRUE(OpenDay(4));
  TakeTheStick();
  ASSERT_TRUE(WorkUntil([] { return Step().progress > 0.02f; }));
  // Counts the changes of a value. The start of -1 differs from both 0 and 1, so the first note
  // counts too: 1, 1, 0 gives 2.
  struct Flips {
    int state = -1, count = 0;
    void Note(int now) {
      if (now != state) ++count;
      state = now;
    }
  } camera, motor, pose;
  int frames = 0;
  // The condition doubles as a recorder: it notes all three values at every call and ends the run
  // at call 2401.
  ASSERT_TRUE(WorkUntil([&] {
    camera.Note(Level().cameraNode->Vcam_CutGrass_Bush->IsActive());
    motor.Note(Sounds("割灌木"));
    pose.Note(Player().playerMoveAndAnimatorController->LooksAtWork());
    return ++frames > 40 * 60;
  }));
  EXPECT_LE(camera.count, 20);
  EXPECT_LE(motor.count, 25);
  EXPECT_LE(pose.count, 25);
}

}  // namespace
