#include "level/skills/skill_buff_manager.h"
#include "support/day_test.h"

namespace {

class SkillBoxOfDay : public DayTest, public testing::WithParamInterface<int> {};

// A pool fills the middle of its plot, and on these days only the boost has a button.
TEST_P(SkillBoxOfDay, ComesAtOnceAndHoldsOnlyWhatTheWorkHasAButtonFor) {
  ASSERT_TRUE(OpenDay(GetParam()));  // long after the last box, so that one is certain
  ASSERT_TRUE(RunUntil([] { return Box() != nullptr; }, 1));
  for (int box = 0; box < 20; ++box) {
    const std::vector<SSkillBuffData> gifts = SkillBuffManager::Instance()->GetGiftSkillIdList();
    EXPECT_FALSE(gifts.empty());
    for (const SSkillBuffData& gift : gifts)
      EXPECT_TRUE(SkillBuffManager::Instance()->Item(static_cast<ESkillBuffType>(gift.ID))) << gift.ID;
  }
}
INSTANTIATE_TEST_SUITE_P(Days, SkillBoxOfDay, testing::Values(11, 13, 14, 15, 16, 29, 32));

}  // namespace
