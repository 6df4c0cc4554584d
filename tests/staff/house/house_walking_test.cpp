// Things in the house that stop the player, and things that give way.
#include "engine/animation/animator.h"
#include "engine/graphics/camera.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "staff/house/staff_door.h"
#include "staff/house/staff_tools.h"
#include "staff/house/staff_triggers.h"
#include "staff/house/story_roof.h"
#include "support/frame_budget.h"
#include "support/house_test.h"

namespace {

// The fixture adds only a shortcut to the front door, looked up afresh at each call, so a test
// never keeps a pointer from a house that has been left.
class HouseWalking : public HouseTestBase {
 protected:
  static StaffDoor* Door() { return House()->GetInChildren<StaffDoor>(); }
};

// Each case sets him down at from and walks him one way for 1.5 s. More than 0.1 proves that he
// could set off, less than maxWay that something held him. From the sill case at z 1, for example,
// he must be stopped within 0.9, before he reaches z 0.
TEST_F(HouseWalking, WallsFurnitureFencesAndLockedRoomsStopThePlayer) {
  struct Case {
    const char* what;
    Vec2 from;
    const char* key;
    float maxWay;
  };
  constexpr Case kCases[] = {
      {"front sill", {-1, 1}, "s", 0.9f},
      {"side wall", {-4, 0.4f}, "a", 1},
      {"sofa", {-3.2f, 3.4f}, "w", 0.5f},
      {"low table", {-3, 1}, "w", 1.1f},
      {"kitchen", {-0.6f, 4}, "w", 1},
      {"bedroom", {-1, 1.55f}, "d", 1},
      {"fence", {1, -2}, "s", 0.5f},
      {"end of the garden", {-4, -2}, "a", 1.4f},
      {"end of the street", {-7, -3.5f}, "a", 1},
      {"far side of the road", {-2, -8}, "s", 1},
  };
  EnterAndSettle();
  for (const Case& test : kCases) {
    // The second number of from is a depth, so it goes into z while the height starts at 0.
    const Vec3 from{test.from.x, 0, test.from.y};
    PutPlayer(from);
    Walk(test.key, 1.5f);
    const float walked = Length(Flat(PlayerAt() - from));
    EXPECT_GT(walked, 0.1f) << test.what;
    EXPECT_LT(walked, test.maxWay) << test.what;
    // He must be stopped by the obstacle, not lifted onto it or pressed into the floor.
    EXPECT_NEAR(PlayerAt().y, 0, 0.07f) << test.what;
  }
}

TEST_F(HouseWalking, OpenRoomsAreEnteredThroughTheirDoorways) {
  Enter();
  OpenAllRooms();
  // The doorways are tried with the walls' variant 2, and only after new furniture has had time to
  // turn solid. Before that, a blocked doorway could still let him through.
  for (const int room : {kLiving, kBedroom}) Group(room, kWalls)->Using2(2);
  RunFor(kUntilFurnitureIsSolid);
  for (const auto [from, key, room] : {std::tuple{Vec3(-0.6f, 0, 4), "w", kKitchen},
                                       {{-1, 0, 1.55f}, "d", kBedroom},
                                       {{4.45f, 0, 4}, "w", kBath}}) {
    PutPlayer(from);
    Walk(key, 0.8f);
    // The room that the hub keeps for the player and the one worked out from his position have to
    // agree.
    EXPECT_EQ(Hub()->PlayerInRoomId(), room);
    EXPECT_EQ(Hub()->GetInRoomId(PlayerAt(), 0), room);
  }
}

TEST_F(HouseWalking, BehindTheMiddleWallHisShouldersStayInSight) {
  constexpr float kShoulders = 0.65f, kWallTop = 2.15f, kWallBack = 5.17f;
  Enter();
  OpenAllRooms();
  for (const float x : {-4.f, 3.f}) {
    PutPlayer({x, PlayerAt().y, 6.8f});
    Walk("s", 1.5f);
    const Vec3 shoulders = PlayerAt() + kUp * kShoulders, eye = Hub()->main_camera->Object()->Position();
    // The fraction finds where the line from his shoulders to the camera crosses the wall's z.
    // With shoulders at z 5.5 and a camera at z -4.5 it would be (5.17 - 5.5) / -10 = 0.033. At
    // that point the line must run above the wall's top, or the wall would cover him.
    EXPECT_GT(Lerp(shoulders, eye, (kWallBack - shoulders.z) / (eye.z - shoulders.z)).y, kWallTop) << x;
  }
}

TEST_F(HouseWalking, AStrollAlongTheStreetKeepsTheBudget) {
  EnterAndSettle();
  // Made after the house has settled, so that loading is not part of what is measured.
  const FrameBudget budget(kHouseFrame);
  for (const auto [key, seconds] : {std::pair{"s", 3.5f}, {"a", 2.f}, {"w", 2.f}, {"d", 5.5f}})
    Walk(key, seconds);
  // He ends this far to the right only if he really walked, so the budget is not met by a player
  // who stands still.
  EXPECT_GT(PlayerAt().x, 7);
}

TEST_F(HouseWalking, OnTheFarmHeStaysOnTheLaneAndBehindTheGate) {
  Enter();
  SwitchTo(4);
  for (const auto [from, key] : {std::pair{Vec2(11.3f, -6), "s"},
                                 {{11.3f, -6.3f}, "a"},
                                 {{11.3f, -6.55f}, "d"},
                                 {{11.3f, -0.3f}, "a"},
                                 {{11.3f, -0.3f}, "d"},
                                 {{11.3f, 5.5f}, "a"},
                                 {{14.5f, 5.5f}, "d"},
                                 {{11.3f, -3.2f}, "d"}}) {
    const Vec3 start{from.x, 0, from.y};
    PutPlayer(start);
    Walk(key, 1);
    EXPECT_LT(Length(Flat(PlayerAt() - start)), 1.6f) << Concat(start, " ", key);
  }
}

// There is no settling here: he walks as soon as he has arrived, so the table must already be able
// to stop him. He takes the table's x to head straight for it, and the last check proves that he
// was not simply held at the start.
TEST_F(HouseWalking, TheTableStopsAPlayerWhoSetsOffAsSoonAsHeArrives) {
  Enter();
  const Vec3 start = PlayerAt();
  PutPlayer({Group(kLiving, kTable)->Object()->Position().x, start.y, start.z});
  Walk("w", 1.5f);
  EXPECT_LT(PlayerAt().z, Group(kLiving, kTable)->Object()->Position().z);
  EXPECT_GT(PlayerAt().z, start.z + 0.5f);
}

// The sofa is shown first and he is put into it afterwards. It has to stay passable until he is
// out, and only then may it become an ordinary obstacle.
TEST_F(HouseWalking, ASofaThatAppearsAroundThePlayerLetsHimOutAndThenTurnsSolid) {
  EnterAndSettle();
  StaffFurnitureNode* sofa = Group(kLiving, kSofa);
  for (const int variant : {2, 0}) {  // a new variant, and one that has been solid before
    SCOPED_TRACE(variant);
    // The count below must see only the messages that this variant causes.
    logLines.clear();
    sofa->Using(variant);
    const float height = PlayerAt().y;
    PutPlayer({-3.15f, height, 4.3f});
    const Ref<SceneObject> shown = sofa->StaffFurniture()[variant];
    // Solid means that the collider is there and the component that goes with the passable state
    // is gone.
    const auto isSolid = [&] { return shown->Get<Collider>() && !shown->Get<StaffFurnitureTrigger>(); };
    ASSERT_TRUE(RunUntil([&] {
      // Checked at each poll and not just at the end, so that a short push upwards or downwards is
      // noticed too.
      EXPECT_NEAR(PlayerAt().y, height, 0.005f);
      return isSolid();
    }));
    EXPECT_EQ(
        std::ranges::count_if(
            logLines, [](const std::string& line) { return line.find("玩家受到家具碰撞") != line.npos; }),
        1);
    EXPECT_FALSE(shown->Need<Collider>()->IsTrigger());
    // A point half a metre above his feet must lie outside the sofa, or it has closed around him.
    EXPECT_FALSE(shown->Need<Collider>()->WorldBounds().Contains(PlayerAt() + kUp * 0.5f));
    RunFor(kUntilFurnitureIsSolid);
    EXPECT_EQ(Hub()->PlayerInRoomId(), kLiving);
  }
}

// He goes out with "s" and comes back in with "w", and the leaf must swing the way he is walking.
// The obstacle has to be off while the leaf is shut or has only begun to move, and on while it
// stands open.
TEST_F(HouseWalking, TheDoorOpensAwayFromThePlayerAndClosesBehindHim) {
  EnterAndSettle();
  const SceneObject* leaf = Door()->Object()->FindChild("美术根节点");
  const auto* obstacle = leaf->Get<engine::NavObstacle>();
  for (const auto [key, status, side] :
       {std::tuple{"s", EDoorStatus::OutOpen, -1}, {"w", EDoorStatus::InnerOpen, 1}}) {
    HoldKey(key);
    ASSERT_TRUE(RunUntil([] { return std::abs(PlayerAt().z) < 0.1f; }));
    ReleaseKey(key);
    EXPECT_FALSE(obstacle->IsEnabled());
    RunFor(1);  // on the threshold, touching the triggers on both sides of the door
    EXPECT_EQ(Door()->Status(), status);
    // With side -1 the leaf has to point towards -z, with 1 towards +z. A value above 0.9 puts it
    // within about 26 degrees of the full quarter turn.
    EXPECT_GT(leaf->Right().z * side, 0.9f);
    EXPECT_TRUE(obstacle->IsEnabled());

    Walk(key, 0.6f);
    RunFor(0.6f);
    EXPECT_EQ(Door()->Status(), EDoorStatus::Close);
    EXPECT_GT(leaf->Right().x, 0.99f);
    EXPECT_FALSE(obstacle->IsEnabled());
  }
}

TEST_F(HouseWalking, ADoorThatCannotSwingBlocksNoPath) {
  Enter();
  // Without its animator the door still changes its status but the leaf cannot follow, so the
  // obstacle must not be switched on.
  DestroyNow(Door()->GetInChildren<engine::Animator>());
  Door()->ForceOpenDoor(true);
  RunFor(1);
  EXPECT_EQ(Door()->Status(), EDoorStatus::InnerOpen);
  EXPECT_FALSE(Door()->NeedInChildren<engine::NavObstacle>()->IsEnabled());
}

TEST_F(HouseWalking, ADoorOpenedForAVisitorWaitsForHimAndTakesTheRoofOff) {
  Enter();
  SceneObject* roof = House()->Object()->FindInChildren("剧情屋顶");
  // The roof is put on first, so that its absence later is the result of the door's opening.
  StoryRoof::Of(House())->CloseAtOnce();
  EXPECT_TRUE(roof->IsActive());
  Door()->ForceOpenDoor(true);
  // Nobody walks through during these two seconds, and the door has to stay open all the same.
  // Only his walk afterwards closes it.
  RunFor(2);
  EXPECT_EQ(Door()->Status(), EDoorStatus::InnerOpen);
  EXPECT_FALSE(roof->IsActive());
  Walk("s", 1.2f);
  EXPECT_EQ(Door()->Status(), EDoorStatus::Close);
}

TEST_F(HouseWalking, FreeSpotsAreClearOfFurniture) {
  Enter();
  OpenAllRooms();
  RunFor(kUntilFurnitureIsSolid);
  // The bedroom spots are drawn at random, so a single draw would prove little.
  for (int i = 0; i < 20; ++i) {
    const Vec3 stroll = StaffTools::GetRandomPositionInPlane(Room(kBedroom)->PlaneTransList().at(0));
    EXPECT_EQ(Hub()->GetInRoomId(stroll, 1.19f), kBedroom);
    EXPECT_TRUE(IsReachable(stroll));
    const Vec3 aside = StaffTools::GetNearestOpenSpace(/*containsPlayerCollider=*/true);
    EXPECT_EQ(Hub()->GetInRoomId(aside, 0.5f), kLiving);
    EXPECT_GT(Length(Flat(aside - PlayerAt())), 0.5f);
    EXPECT_TRUE(IsReachable(aside));
  }
}

}  // namespace
