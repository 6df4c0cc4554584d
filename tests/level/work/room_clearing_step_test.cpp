/*
 * Plays days on which rooms are worked in, and checks that the party finishes the job and that
 * walls and doors hold for players and helpers. The tests open a day, get past the owner's
 * greeting, and then either let the party work under WorkUntil() or put the player at a chosen
 * spot and walk him against a wall. Step().IsRoleInRoom() tells on which side of the walls
 * somebody is. Tests that go through several days or places relaunch the game before each round,
 * so no state carries over.
 */
#include "level/work/room_clearing_step.h"

#include "characters/staff_move_controller.h"
#include "level/plot/src_level_node.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "support/day_test.h"

namespace {

// Time limit for the party to finish the room with the player standing by.
constexpr float kLongestWithoutHim = 240;

class ClearingARoom : public DayTest, public testing::WithParamInterface<int> {};

TEST_P(ClearingARoom, ThePartyBringsTheLastPieceToTheCanWhileThePlayerLooksOn) {
  ASSERT_TRUE(OpenDay(GetParam(), Party::Everybody));
  ASSERT_TRUE(MeetOwner());
  Walk("a", 0.4f);
  // Picks out a dog with a full load that has already left the room, so the picture shows it on
  // its way.
  const auto isCarried = [](const Ref<Src_PlayerControl>& role) {
    return role->relationship == ERelationship::Dog && role->Need<BackCarrierManager>()->IsFull() &&
           !Step().IsRoleInRoom(role);
  };
  ASSERT_TRUE(WorkUntil([&] { return std::ranges::any_of(Player().listEmployee, isCarried); })) << Where();
  KeepPicture(Concat("loaded_dog_", GetParam()));
  ASSERT_TRUE(WorkUntil([] { return Step().countForProgress == 0; }, kLongestWithoutHim)) << Where();
  // With nothing left to count, the whole pay of the day must have been handed out.
  EXPECT_EQ(GoldManager::instance->levelLeftGold(), 0);
}

using AroundARoom = DayTest;

// Other furniture blocks every path to the armchair in the corner.
TEST_F(AroundARoom, UnreachableFurnitureSendsNobodyInAndOutOfTheDoor) {
  ASSERT_TRUE(OpenDay(13, Party::Everybody));
  ASSERT_TRUE(MeetOwner());
  Walk("d", 0.6f);
  const Ref<Src_PlayerControl> friendly = Player().listEmployee.front();
  // Starts from the friend's present side, so that only real changes count as passes.
  bool wasInside = Step().IsRoleInRoom(friendly);
  int passes = 0;
  const float end = Time::Game() + 3;  // before the friend carries anything out
  // The condition is called again and again while the game runs, so it doubles as the observer. It
  // returns true only when the time is up.
  ASSERT_TRUE(WorkUntil([&] {
    const bool isInside = Step().IsRoleInRoom(friendly);
    if (isInside != wasInside) ++passes;
    wasInside = isInside;
    return Time::Game() > end;
  }));
  // One pass means that he went in and stayed. None would mean that he never started, and more
  // that he runs in and out.
  EXPECT_EQ(passes, 1);
}

// A dog heads for the free spot nearest to the player, or to the thing that it fetches. That spot may be
// enclosed by furniture, or outside the wall.
TEST_F(AroundARoom, NoDogTremblesInTheDoorway) {
  // Both places lie beyond a side wall, as the room of day 13 reaches to 4 on either side.
  for (const Vec3 place : {Vec3(5, 0, -4), Vec3(-5, 0, -2.6f)}) {
    Relaunch();
    ASSERT_TRUE(OpenDay(13, Party::Everybody));
    ASSERT_TRUE(HearGreeting());
    Walk("s", 0.4f);
    Player().MoveCtr()->ForceSettingPosition(place);
    // A helper not seen before starts as outside at time 0, so its first entry is recorded as an
    // ordinary pass.
    struct Pass {
      bool wentIn = false;
      float when = 0;
    };
    std::map<const Src_PlayerControl*, Pass> lastPass;
    int turns = 0;
    const float end = Time::Game() + 90;
    ASSERT_TRUE(WorkUntil([&] {
      for (const Src_PlayerControl* role : Player().listEmployee) {
        Pass& last = lastPass[role];
        const Pass now{Step().IsRoleInRoom(role), Time::Game()};
        if (now.wentIn == last.wentIn) continue;
        // Two passes of one helper in quick succession are a turn. In at 10.0 and out at 10.2
        // counts; out at 12 doesn't. The turns of all helpers are added up over the whole time.
        if (now.when - last.when < 0.25f) ++turns;
        last = now;
      }
      return Time::Game() > end;
    }));
    EXPECT_LT(turns, 5) << "with the player at " << Concat(place);
  }
}

TEST_F(AroundARoom, NobodyGetsBehindTheBackWallOfARoom) {
  for (const auto& [day, wall] : {std::pair{13, 4.f}, {29, 4.5f}}) {
    Relaunch();
    ASSERT_TRUE(OpenDay(day));
    ASSERT_TRUE(MeetOwner());
    // Tries two spots on either side of the room, near the wall and farther away. For a wall at 4
    // these are x = -6.9, -4.7, 4.7 and 6.9. He starts at z = 2.8 and must be held at about 3.5.
    for (const float x : {-wall - 2.9f, -wall - 0.7f, wall + 0.7f, wall + 2.9f}) {
      Player().MoveCtr()->ForceSettingPosition({x, 0, wall - 1.2f});
      Walk("w", 1);
      EXPECT_NEAR(Player().Object()->Position().z, wall - 0.5f, 0.3f) << day << " at " << x;
    }
    KeepPicture(Concat("no_way_round_", day));
  }
}

TEST_F(AroundARoom, NobodyWorksThroughItsWalls) {
  for (const int day : {13, 14, 15, 29, 30, 31}) {
    Relaunch();
    ASSERT_TRUE(OpenDay(day));
    ASSERT_TRUE(MeetOwner());
    const Src_LevelNode& room = *Step().levelNode;
    // Pairs the way out through a wall with the key that leads back towards it. The back wall
    // isn't among them.
    for (const auto& [out, key] : {std::pair{kRight, "a"}, {-kRight, "d"}, {-kForward, "w"}}) {
      for (const float along : {-2.f, 2.f}) {
        SCOPED_TRACE(Concat("day ", day, ", ", along, " along the wall towards ", out));
        // The side walls lie half a width from the centre, the front wall half a length. The cross
        // product gives the direction along the wall, so he starts 0.9 outside and 2 to either
        // side of its middle.
        const Vec3 wall = room.roomCenterPos + out * (out.x != 0 ? room.halfRoomWidth : room.halfRoomLength);
        Player().MoveCtr()->ForceSettingPosition(Flat(wall + out * 0.9f + glm::cross(kUp, out) * along));
        Walk(key, 0.7f);
        EXPECT_FALSE(Step().IsRoleInRoom(&Player()));
        EXPECT_FALSE(Player().playerMoveAndAnimatorController->isWorking);
      }
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Days, ClearingARoom, testing::Values(13, 14));

}  // namespace
