/*
 * Follows the companion as she strolls, rests, is held by stories and meets new furniture. SetUp
 * unlocks and creates her, and from then on the tests judge her by her place on the floor.
 * MovesWithin serves both ways: it expects her to set off, or, when it must return false, to stay
 * for the whole time.
 */
#include "engine/physics/collider.h"
#include "staff/house/staff_triggers.h"
#include "staff/people/staff_ai_random_move.h"
#include "staff/people/staff_friend_ctr.h"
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
  EAIStatus last = EAIStatus::Moving;
  for (; walks < 4 && Time::Game() < 90; Frames()) {
    ASSERT_TRUE(Room(kLiving)->InThisRoom(Friend().Object()->Position(), 0));
    const EAIStatus now = Friend().npcAI()->status();
    // Only the change to Idle counts, so Moving, Moving, Idle, Idle adds one walk.
    if (now != last && now == EAIStatus::Idle) ++walks;
    last = now;
  }
  EXPECT_EQ(walks, 4);

  OpenAllRooms();
  EXPECT_TRUE(RunUntil([] { return !Room(kLiving)->InThisRoom(Friend().Object()->Position(), 0); }, 120));
}

TEST_F(StaffFriendTest, AStoryHoldsHerAndLetsHerGo) {
  ASSERT_TRUE(MovesWithin(1));
  Friend().StartStory_Idle();
  // Ten seconds are also enough for her to set off once released, as checked next, so an ordinary
  // rest can't pass for being held.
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
  // A new companion sets off within 0.7 seconds, as the first test shows. Standing for 1.5
  // therefore means that RefreshAI didn't start her afresh.
  EXPECT_FALSE(MovesWithin(1.5f));
}

TEST_F(StaffFriendTest, FurnitureBoughtWhereSheStandsLetsHerOutAndThenTurnsSolid) {
  for (const auto [house, room, name] :
       {std::tuple{1, int{kBedroom}, "house1_卧室_床"}, {4, 3, "house4_菜园_菜园1"}}) {
    SCOPED_TRACE(name);
    if (house != Hub()->houseId) SwitchTo(house);
    OpenAllRooms();
    ASSERT_TRUE(MovesWithin(1));
    StaffFurnitureNode* group =
        *std::ranges::find_if(Room(room)->StaffFurnitureNodes(),
                              [&](StaffFurnitureNode* node) { return node->GroupName() == name; });
    Friend().StandStill();
    // She must stand there before Using(1) puts the furniture in the same place.
    Friend().Object()->SetPosition(group->Object()->Position());
    group->Using(1);
    const Ref<SceneObject> shown = group->StaffFurniture()[1];
    float highest = 0;
    ASSERT_TRUE(RunUntil(
        [&] {
          highest = std::max(highest, Friend().Object()->Position().y);
          // The furniture has turned solid once it has a collider and its trigger is gone. Her
          // height is tracked meanwhile, because she must walk out and not be lifted on top.
          return shown->Get<Collider>() && !shown->Get<StaffFurnitureTrigger>();
        },
        15));
    EXPECT_LT(highest, 0.05f);
    // Her place is flat on the floor, so the check is made 0.5 above it, within the furniture's
    // height.
    EXPECT_FALSE(shown->Need<Collider>()->WorldBounds().Contains(FriendAt() + kUp * 0.5f));
  }
}

}  // namespace
