// Whole days at hedge and shrubs, beyond what holds for every kind of work.
#include "level/work/grass/cut_grass_data.h"
#include "support/day_test.h"

namespace {

class LargeTrimmingDay : public DayTest, public testing::WithParamInterface<std::tuple<int, int>> {};

TEST_P(LargeTrimmingDay, EveryStackFallsWhereItCanBeFetched) {
  const auto [day, seed] = GetParam();
  ASSERT_TRUE(OpenDay(day));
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
  CutGrassData::electricity = 0;
  EXPECT_TRUE(WorkUntilFinishShows()) << Where();
}

TEST_P(TrimmingDay, IsPlayedOnADeviceThatBuildsByCells) {
  ASSERT_TRUE(OpenDay(GetParam(), Party::Alone, [] { GameConfig::instance->isGoogleDevice = true; }));
  LetHimWork();
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.2f; })) << Where();
}
INSTANTIATE_TEST_SUITE_P(ShrubsAndHedge, TrimmingDay, testing::Values(4, 7));

}  // namespace
