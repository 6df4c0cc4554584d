/*
 * Runs the stage in which diamonds lie on the floor after a day's furnishing, are gathered, and go
 * into a car that then leaves. The fixture edits two table rows, reaches the stage either through
 * real work on day 13 or by entering it directly on day 3, and reads the live stage through the
 * current step. The tests then wait on the stage's own lists and flags, because loading, helpers
 * and the car take varying time.
 */
#include "level/work/place_furniture/diamond_stage.h"

#include "engine/host/screen.h"
#include "engine/interface/image.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/work/place_furniture/step_transport_furniture.h"
#include "support/handwork_test.h"
#include "support/tables.h"

namespace {

// No day in the table furnishes a room, so the test changes two days.
class Diamonds : public HandworkTest {
 protected:
  // The text to be replaced must match the row exactly, so its last column is read from the table
  // first. Both days end up with 3 boxes.
  Diamonds() {
    engine::Screen::SetSize(405, 720);
    const auto goods = [](int day) { return static_cast<int>(TableNumber("新关卡表", day, "level_drop")); };
    EditTable("新关卡表", Concat("3,放家具,1,1_1,", goods(3)), "3,放家具,4,1_4,3");
    EditTable("新关卡表", Concat("13,砸家具,4,1_4,", goods(13)), "13,放家具,4,1_4,3");
  }

  // The helpers furnish the rooms while the player watches from outside.
  void FurnishWithEverybody() {
    ASSERT_TRUE(OpenDay(13, Party::Everybody));
    ASSERT_TRUE(MeetOwner());
    Walk("a", 0.1f);
    PropBuffManager::Instance()->tempDiamond = 3;  // as if the player had opened a diamond bag
    ASSERT_TRUE(WorkUntil([] { return Furnishing().isDiamondStage(); }, 60)) << Where();
    StandAt({0, 0, -2.5f});
  }

  // The last diamond in the list is the next target. One stop may pick up several, so fewer than
  // count can remain; the assertion ends the loop if a stop picks up nothing.
  void PickUpUntilLeft(size_t count) {
    while (Stage().diamonds.size() > count) {
      const size_t before = Stage().diamonds.size();
      StandAt(Stage().diamonds.back()->Position());
      ASSERT_LT(Stage().diamonds.size(), before);
    }
    RunFor(0.6f);
  }

  static Step_TransportFurniture& Furnishing() { return static_cast<Step_TransportFurniture&>(Step()); }
  static DiamondStage& Stage() { return *Furnishing().diamondStage; }
  static bool HasCarCome() {
    return Stage().diamonRecycleTrigger && Stage().diamonRecycleTrigger->IsActive();
  }
};

TEST_F(Diamonds, RainOnFurnishedRoomsAreBroughtToTheCarAndTheDayCountsOnce) {
  FurnishWithEverybody();
  // The ten diamonds are booked as soon as the stage starts but cannot be spent yet. The same
  // total at the end of the test shows that delivery does not add them again.
  EXPECT_EQ(GameData::CurrDiamond(), 10);
  EXPECT_EQ(DiamondStage::SpendableDiamonds(), 0);
  RunFor(1.8f);
  EXPECT_FALSE(GameManager::playerCanTouch());
  KeepPicture("diamonds_1_clap");
  ASSERT_TRUE(RunUntil(HasCarCome, kMaxLoadSeconds));
  const int helpers = Player().listEmployee.size();
  ASSERT_TRUE(RunUntil([=] { return Stage().tempDiamondCount == helpers; }, 40)) << Where();
  EXPECT_EQ(Stage().diamonds.size(), 10u - helpers) << "each has brought one";
  PickUpUntilLeft(3);
  // With 3 of 10 left on the floor the bar stands at 0.7.
  EXPECT_FLOAT_EQ(Hud().DiamondBarProgress->Fill(), 1 - Stage().diamonds.size() / 10.f);
  KeepPicture("diamonds_2_gather");

  StandAt(Stage().diamonRecycleTrigger->Position());
  RunFor(2);
  EXPECT_EQ(Stage().tempDiamondCount, 10 - std::ssize(Stage().diamonds));
  // A delivery does not finish the stage while diamonds still lie on the floor.
  EXPECT_FALSE(Stage().recycleDiamondCompleted);
  PickUpUntilLeft(0);
  StandAt({0, 0, -6});
  RunFor(0.5f);
  HoldKey("s");
  ASSERT_TRUE(RunUntil([] { return Stage().recycleDiamondCompleted; }, 3)) << Where();
  ReleaseKey("s");
  RunFor(0.3f);
  KeepPicture("diamonds_3_deliver");
  EXPECT_EQ(Hud().diamond->GetText(), "10");
  ASSERT_TRUE(RunUntil([] { return Stage().isCarLeaveHouse; }, 10)) << Where();
  RunFor(0.3f);
  KeepPicture("diamonds_4_leave");
  ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }, 10));
  RunFor(1);
  KeepPicture("diamonds_5_result");
  EXPECT_EQ(GameData::CurrDiamond(), 10);
  EXPECT_EQ(GameData::CurrLevel(), 14);
}

TEST_F(Diamonds, AHelpersLastLoadOpensTheWayOnToo) {
  FurnishWithEverybody();
  ASSERT_TRUE(RunUntil([] { return !Stage().diamonds.empty(); }, kMaxLoadSeconds));
  // One diamond is left and the player stays outside, so a helper's delivery has to end the stage.
  Stage().diamonds.resize(1);
  RunFor(4);
  KeepPicture("diamonds_helpers");
  EXPECT_TRUE(RunUntil([] { return Stage().isCarLeaveHouse; }, 40)) << Where();
}

TEST_F(Diamonds, OnTheThirdDayTheCarWaitsForTheLastOneAndIsWatched) {
  ASSERT_TRUE(Arrive(3));
  Furnishing().EnterDiamondStage();
  ASSERT_TRUE(RunUntil([] { return !Stage().diamonds.empty(); }, kMaxLoadSeconds));
  RunFor(3);
  EXPECT_FALSE(Stage().toolCar);
  PickUpUntilLeft(0);
  ASSERT_TRUE(RunUntil(HasCarCome, kMaxLoadSeconds));
  EXPECT_TRUE(Level().cameraNode->Vcam_DiamondCar->IsActive());
  KeepPicture("diamonds_car_comes");
  // The camera watches the car briefly and is back on the player within 2.1 seconds.
  RunFor(2.1f);
  EXPECT_TRUE(Level().cameraNode->Vcam_Player->IsActive());
}

}  // namespace
