#include "staff/people/staff_ai_random_move.h"
#include "staff/people/staff_friend_ctr.h"
#include "state/scene_common.h"
#include "support/house_test.h"

namespace {

class StaffFriendTest : public HouseTestBase {
 protected:
  void SetUp() override {
    Enter();
    StaffSaveData::UnlockRoleFriends(1);
    Hub()->CreateFriends();
    ASSERT_TRUE(Hub()->friendCtr);
  }

  static StaffFriendCtr& Friend() { return *Hub()->friendCtr; }
  static Vec3 FriendAt() { return Flat(Friend().Object()->Position()); }
  [[nodiscard]] bool MovesWithin(float seconds) {
    const Vec3 before = FriendAt();
    return RunUntil([&] { return Distance(FriendAt(), before) > 0.05f; }, seconds);
  }
};

TEST_F(StaffFriendTest, StrollsAndRestsInTheOpenRoomsOnly) {
  EXPECT_TRUE(MovesWithin(0.7f));
  int walks = 0;
  for (EAIStatus last = EAIStatus::Moving; walks < 4 && Time::Game() < 90; Frames()) {
    ASSERT_TRUE(Room(kLiving)->InThisRoom(Friend().Object()->Position(), 0));
    const EAIStatus now = Friend().npcAI()->status();
    walks += std::exchange(last, now) != now && now == EAIStatus::Idle;
  }
  EXPECT_EQ(walks, 4);

  OpenAllRooms();
  EXPECT_TRUE(RunUntil([] { return !Room(kLiving)->InThisRoom(Friend().Object()->Position(), 0); }, 120));
}

TEST_F(StaffFriendTest, AStoryHoldsHerAndLetsHerGo) {
  ASSERT_TRUE(MovesWithin(1));
  Friend().StartStory_Idle();
  EXPECT_FALSE(MovesWithin(10));
  Friend().EndStory_Idle();
  ASSERT_TRUE(MovesWithin(10));

  Friend().StartStory_Move();
  Frames(2);
  EXPECT_FALSE(MovesWithin(10));
  Friend().EndStory_Move();
  EXPECT_TRUE(MovesWithin(10));
}

TEST_F(StaffFriendTest, NewFurnitureDoesNotEndHerRest) {
  ASSERT_TRUE(MovesWithin(1));
  Friend().StandStill();
  Friend().RefreshAI();
  Frames(2);
  EXPECT_FALSE(MovesWithin(1.5f));
}

}  // namespace
