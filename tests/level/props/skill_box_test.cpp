#include "level/skills/skill_buff_manager.h"
#include "support/day_test.h"

namespace {

class SkillBoxOfDay : public DayTest, public testing::WithParamInterface<int> {};

// On these days only some skills have a button.
TEST_P(SkillBoxOfDay, HoldsOnlySkillsThatHaveAButtonThatDay) {
  ASSERT_TRUE(OpenDay(GetParam()));  // after this many days without a box, one is certain to appear
  ASSERT_TRUE(RunUntil([] { return Box() != nullptr; }, 10));
  for (int box = 0; box < 20; ++box) {
    const std::vector<SSkillBuffData> gifts = SkillBuffManager::Instance()->GetGiftSkillIdList();
    int count = 0;
    for (const SSkillBuffData& gift : gifts) {
      EXPECT_TRUE(SkillBuffManager::Instance()->Item(static_cast<ESkillBuffType>(gift.ID))) << gift.ID;
      count += gift.count;
    }
    EXPECT_EQ(count, 2) << "a box holds two skills, which may be equal";
  }
}
INSTANTIATE_TEST_SUITE_P(Days, SkillBoxOfDay, testing::Values(11, 14, 15));

class DayWithoutRoom : public SkillBoxOfDay {};

// Old furniture or a pool fills the middle of the plot.
TEST_P(DayWithoutRoom, HasNoSkillBox) {
  ASSERT_TRUE(OpenDay(GetParam()));
  EXPECT_TRUE(RunUntil([this] { return Logged("没有可放置箱子的空位"); }, 25));
  EXPECT_FALSE(Box());
}
INSTANTIATE_TEST_SUITE_P(Days, DayWithoutRoom, testing::Values(13, 16, 32));

}  // namespace
