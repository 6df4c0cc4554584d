#include "level/work/room_clearing_step.h"

#include "level/roles/back_carrier_manager.h"
#include "support/day_test.h"

namespace {

class ClearingARoom : public DayTest, public testing::WithParamInterface<int> {};

TEST_P(ClearingARoom, ThePartyBringsTheLastPieceToTheCanWhileThePlayerLooksOn) {
  ASSERT_TRUE(OpenDay(GetParam(), Party::Everybody));
  ASSERT_TRUE(WorkUntil([] { return Player().metRoomMaster && GameManager::playerCanTouch(); }, 30));
  Walk("a", 0.4f);
  const auto isCarried = [](const Ref<Src_PlayerControl>& role) {
    return role->relationship == ERelationship::Dog && role->Need<BackCarrierManager>()->IsFull() &&
           !Step().IsRoleInRoom(role);
  };
  ASSERT_TRUE(WorkUntil([&] { return std::ranges::any_of(Player().listEmployee, isCarried); })) << Where();
  KeepPicture(Concat("loaded_dog_", GetParam()));
  ASSERT_TRUE(WorkUntil([] { return Step().countForProgress == 0; })) << Where();
  EXPECT_EQ(GoldManager::instance->levelLeftGold(), 0);
}

INSTANTIATE_TEST_SUITE_P(Days, ClearingARoom, testing::Values(13, 14));

}  // namespace
