// Tests for every house, and for travelling from one to another.
#include <ranges>

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/animation/animator.h"
#include "engine/cameras/virtual_camera.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "staff/house/staff_door.h"
#include "staff/house/story_roof.h"
#include "staff/views/staff_view_house_select.h"
#include "state/save/staff_task_data.h"
#include "state/staff_global_data.h"
#include "support/ground_patches.h"
#include "support/shopping_test.h"
#include "views/goods.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

// House ids in the form that SwitchTo takes. Tests compare them with the parameter to pick the
// object names and icon folders that differ in these two houses.
constexpr int kLakeHouse = 3, kFarm = 4;

// Runs each of its tests once per house id. The constructor does the travelling and opens the
// rooms and the gate, so a test body starts in a fully open house and asks GetParam() only where
// one house differs from the rest.
class EveryHouse : public ShoppingTestBase, public testing::WithParamInterface<int> {
 protected:
  // The order matters: the rooms and the gate belong to the house on show, so they are opened
  // after the switch and not before it.
  EveryHouse() {
    EnterAndWait();
    SwitchTo(GetParam());
    OpenAllRooms();
    OpenGate();
  }
  // Asks House() anew on each call, so after a switch the same name is looked up in the new house.
  static SceneObject* Node(std::string_view name) { return House()->houseTrans->NeedInChildren(name); }

  // Checks every point of the floor, because somebody may be standing there when the furniture appears.
  static void ExpectNoPlaceWithoutAWayOut(const StaffRoom& room) {
    // The floor is sampled as a grid. A floor of 4 by 6 units gives about 20 times 30, or 600,
    // spots, so halving the stride would make the check four times as long.
    constexpr float kStride = 0.2f;
    for (const Ref<SceneObject>& floor : room.PlaneTransList()) {
      const Bounds area = floor->NeedInChildren<engine::Renderer>(true)->WorldBounds();
      for (float x = area.min.x; x < area.max.x; x += kStride) {
        for (float z = area.min.z; z < area.max.z; z += kStride) {
          const Vec3 spot(x, 0, z);
          const Vec3 ground = engine::Navigation::NearestPoint(spot).value();
          // A spot covered by furniture isn't walkable, and its nearest ground lies to the side,
          // so it is skipped: with ground 0.3 away, 0.3 is not below 0.01. What remains is ground
          // one can stand on, and it must be connected to the rest. Flat drops the height, so a
          // raised floor still counts.
          if (Length(Flat(ground - spot)) < 0.01f) EXPECT_TRUE(IsReachable(spot)) << x << " " << z;
        }
      }
    }
  }
};

TEST_P(EveryHouse, HasWhatItsStoriesNeed) {
  RunFor(0.5f);
  ExpectOnePatchOfGroundAtEachHeight();
  EXPECT_FALSE(Node("剧情屋顶")->IsActiveSelf());
  // In the lake house the gate's object has a suffix in its name, so the common name would not
  // find it.
  SceneObject* door = Node(GetParam() == kLakeHouse ? "交互_开关门_大门 (1)" : "交互_开关门_大门");
  EXPECT_EQ(door->NeedChild(0)->name, "美术根节点");
  // Both distances are measured on the ground plane only, so a marker may hang higher or lower
  // than its object but not stand beside it.
  EXPECT_LT(Length(Flat(Node("Door")->Position() - door->Position())), 0.7f);
  EXPECT_LT(Length(Flat(Node("邮箱位置")->Position() - Node("交互_信箱")->Position())), 0.5f);
  for (const char* place : {"女友出生点", "宠物出生点", "宠物的窝", "路边"})
    EXPECT_TRUE(IsReachable(Node(place)->Position())) << place;
  // Cars need the road on both sides: the two points lie 16 units left and right of the roadside
  // place and 1.6 units further out.
  for (const float along : {-16.f, 16.f})
    EXPECT_TRUE(IsReachable(Node("路边")->Position() + Vec3(along, 0, -1.6f))) << "the road, for cars";

  const Ref<engine::Animator> mailbox = Node("交互_信箱")->NeedInChildren<engine::Animator>();
  House()->OpenMailBoxAni();
  // Running for exactly the clip's length puts the lid into its last pose. The angle is then
  // measured from the unrotated state, so a lid that hardly moves fails.
  RunFor(mailbox->ClipLength("Mailbox_open"));
  EXPECT_GT(Angle(mailbox->Object()->NeedChild("lid")->LocalRotation(), engine::kNoRotation), 60);

  // Closing the roof must also take away the room locks and the price tips. Forcing the door open
  // has to undo it, which is why the roof is expected inactive again two seconds later, as at the
  // start.
  StoryRoof::Of(House())->CloseAtOnce();
  EXPECT_FALSE(House()->rectRoomLockParent->IsActive() || House()->btnTipsParent->IsActive());
  door->Need<StaffDoor>()->ForceOpenDoor(true);
  RunFor(2);
  EXPECT_FALSE(Node("剧情屋顶")->IsActiveSelf());
}

TEST_P(EveryHouse, InEveryStyleEachPieceHasItsIconAndCanBeWalkedUpTo) {
  // The spots tried below lie just inside this radius around a group's tip.
  const float brushReach = StaffExcelConfig::metaConfig()->innerRadius;
  for (int style = 0; style < 4; style++) {
    // All rooms are furnished before the first check, because a piece in one room can block the
    // way into another.
    for (const Ref<StaffRoom>& room : House()->rooms) {
      for (const Ref<StaffFurnitureNode>& group : room->StaffFurnitureNodes()) group->ShowFurniture(style);
    }
    // Fresh furniture needs this long before its collider blocks. Checked earlier, a blocked path
    // would still look open.
    RunFor(kUntilFurnitureIsSolid);
    EXPECT_TRUE(IsReachable(Node("路边")->Position()));
    for (const Ref<StaffRoom>& room : House()->rooms) {
      ExpectNoPlaceWithoutAWayOut(*room);
      for (const Ref<StaffFurnitureNode>& group : room->StaffFurnitureNodes()) {
        SCOPED_TRACE(Concat(group->GroupName(), " in style ", style));
        // An assertion that stops the test, because the code below relies on four variants: the
        // free first one and three with a name.
        ASSERT_EQ(group->SubFurnitureCount(), 4);
        // Tries a point on a circle around the tip, 0.05 inside the reach. Direction 3, for
        // example, is turned by 90 degrees. The point must lie in the same room too, or a
        // reachable spot behind the wall would count.
        const auto standsNear = [&](int direction) {
          const Vec3 spot =
              Flat(group->uiTipsPos3D) + Euler(0, direction * 30, 0) * kForward * (brushReach - 0.05f);
          return room->InThisRoom(spot, 0) && IsReachable(spot);
        };
        // One good direction out of twelve, 30 degrees apart, is enough, since walls and
        // neighbouring pieces may cover the others.
        EXPECT_TRUE(std::ranges::any_of(std::views::iota(0, 12), standsNear));
        // Style 0 has no entry in the name array, so the names are shifted by one: style 1 reads
        // entry 0 and style 3 reads entry 2.
        if (style == 0) continue;
        const auto& paths = StaffGlobalData::ResPath();
        const std::string icon =
            Concat(GetParam() == kFarm ? paths.FurnitureIconPath : paths.FurnitureBIconPath, "/",
                   group->GetBuyFurnitureNameArray()[style - 1], ".png");
        // Loading doesn't finish within the call, so the empty callback is ignored and CheckRes is
        // polled while frames run. A wrong path shows up as a wait that ends without success.
        Res::loadAddressableRes(icon, [] {});
        EXPECT_TRUE(RunUntil([&] { return Res::CheckRes(icon); })) << icon;
      }
    }
  }
}

TEST_P(EveryHouse, NoFloorsPriceHidesThePlayersFaceInTheMiddleOfTheRoom) {
  // Height of the face above the player's feet, in world units.
  constexpr float kFace = 1.15f;
  int prices = 0;
  for (const Ref<StaffRoom>& room : House()->rooms) {
    PutPlayer(Flat(room->PlaneTransList().at(0)->Position()));
    RunFor(1);
    for (const Ref<StaffFurnitureNode>& group : room->StaffFurnitureNodes()) {
      const SceneObject* price = Bubble(group);
      // Groups without a bubble have no price on screen, and only names that contain the word for
      // floor matter here.
      if (!price || group->GroupName().find("地板") == std::string::npos) continue;
      ++prices;
      // The face is projected to the screen, where the price's box is measured as well. Converting
      // to Vec2 drops the depth, so a price counts as hiding the face whether it is near or far.
      const Vec2 face(Hub()->main_camera->WorldToScreen(PlayerAt() + kUp * kFace));
      EXPECT_FALSE(SeenBox(price).Contains(face)) << group->GroupName();
    }
  }
  // Without this count the test would pass if no floor showed a price at all.
  EXPECT_GT(prices, 0);
}

TEST_P(EveryHouse, IsInViewFromTheFirstFrame) {
  // The relaunch makes the camera start afresh in the house chosen before. Enter is used instead
  // of EnterAndWait, because waiting would give a distant camera time to arrive.
  Relaunch();
  Enter();
  Frames();
  const engine::VirtualCamera& resting = *Hub()->roleLogic->vcam_move;
  // The place where the following camera comes to rest: its target plus its fixed offset.
  const Vec3 place = resting.follow->Position() + resting.offset;
  EXPECT_LT(Distance(Hub()->main_camera->Object()->Position(), place), 0.2f)
      << "the camera must not start far away";
}

// The end of the range is left out, so the tests run for houses 1 to 4.
INSTANTIATE_TEST_SUITE_P(Houses, EveryHouse, testing::Range(1, 5));

using Farm = ShoppingTestBase;

TEST_F(Farm, AnimalsHaveTheirFloorsAndEveryPlantsSoilCanBeSteppedOn) {
  EnterAndWait();
  SwitchTo(kFarm);
  OpenAllRooms();
  const SceneObject* rooms = engine::FindInScene("house4_rooms_small");
  ASSERT_TRUE(rooms);
  for (const char* pen : {"house4_鸡舍", "house4_猪圈"})
    EXPECT_EQ(rooms->NeedChild(pen)->NeedChild("地板/地板")->Need<engine::BoxCollider>()->Size().x, 5);
  EXPECT_TRUE(rooms->NeedChild("house4_鸡舍")->Need<StaffRoom>()->InThisRoom({14.83f, 0, -3.2f}, 1));

  // Each entry holds a room, the side to start from and the key that leads back to the plant. In
  // the first room the player starts 2.7 units to the right and walks left, in the second 1.1
  // units in front and walks forward.
  for (const auto [name, side, key] :
       {std::tuple{"house4_菜园", Vec3(2.7f, 0, 0), "a"}, {"house4_果园", Vec3(0, 0, -1.1f), "w"}}) {
    for (const Ref<StaffFurnitureNode>& group :
         rooms->NeedChild(name)->Need<StaffRoom>()->StaffFurnitureNodes()) {
      SCOPED_TRACE(group->GroupName());
      // Shows the variant with index 2, the same one whose soil is looked up below.
      group->Using2(2);
      RunFor(kUntilFurnitureIsSolid);
      PutPlayer(group->Object()->Position() + side);
      Walk(key, 0.8f);
      const SceneObject* soil = group->StaffFurniture()[2]->FindContaining("菜园_土");
      ASSERT_TRUE(soil);
      // The soil must hang directly under the piece, not somewhere deeper in it.
      EXPECT_EQ(soil->Parent(), group->StaffFurniture()[2].Get());
      // The point is raised half a unit above the feet, so that it lies inside the collider and
      // not on its lower face.
      EXPECT_TRUE(soil->Need<Collider>()->WorldBounds().Contains(PlayerAt() + kUp * 0.5f));
      // The log line says that furniture hit the player, which must not happen when he merely
      // steps on the soil.
      EXPECT_FALSE(Logged("玩家受到家具碰撞"));
    }
  }

  // The titles are joined into one string, each followed by a space, so a single comparison checks
  // the number of rooms, their order and the title of each last group.
  std::string titles;
  for (const Ref<StaffRoom>& room : House()->rooms) {
    const StaffFurnitureNode& last = *room->StaffFurnitureNodes().back();
    StaffView_MainUI::Instance()->ShowFurnitureChoose(room->RoomId(), 0, 4, last.GroupName(), {});
    titles += Choice()->txt_title->GetText() + " ";
    Choice()->Hide();
  }
  EXPECT_EQ(titles, "餐桌 鸡舍 菜园 猪圈 果园 ");
}

// Unlike EveryHouse, this test doesn't open the gate. The relaunch must bring back the farm, but
// put the player into room 1 instead of the roadside where he stood.
TEST_F(Farm, APlayerWhoQuitsOnTheRoadDuringAStoryIsNotShutOut) {
  EnterAndWait();
  SwitchTo(kFarm);
  PutPlayer(House()->houseTrans->NeedChild("路边")->Position());
  RunFor(1.1f);
  Relaunch();
  EnterAndWait();
  EXPECT_EQ(House()->houseId(), kFarm);
  EXPECT_EQ(Hub()->PlayerInRoomId(), 1);
}

// Drives the house selection window by finger. The helpers read the slots from the window on
// display, and TravelTo makes a whole journey, from the button in the HUD to the arrival.
class HouseSelect : public ShoppingTestBase {
 protected:
  // House ids start at 1 and the children of the root at 0.
  static SceneObject* Slot(int house) {
    return UI::getView<StaffView_HouseSelect>()->slotsRoot->NeedChild(house - 1);
  }
  // Lists the houses whose slot shows the part, as digits in rising order: locks on houses 3 and 4
  // give "34", and a part shown nowhere gives an empty string.
  static std::string Showing(std::string_view part) {
    std::string houses;
    for (int house = 1; house <= 4; house++) {
      if (Slot(house)->NeedInChildren(part)->IsActive()) houses += Concat(house);
    }
    return houses;
  }
  void Open() {
    ASSERT_TRUE(TapOn("houseSwitchBtn"));
    RunFor(0.4f);
  }
  // A failed assertion leaves only this helper, and the calling test goes on. The house id is
  // therefore compared at the end, after the exchange has finished and the interface has had time
  // to return.
  void TravelTo(int house) {
    Open();
    ASSERT_TRUE(TapOn(Concat("house", house, "/clickMask")));
    ASSERT_TRUE(TapOn("ButtonGO"));
    EXPECT_FALSE(UI::getView<StaffView_HouseSelect>());
    ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
    RunFor(0.4f);
    ASSERT_EQ(House()->houseId(), house);
  }
};

TEST_F(HouseSelect, ShowsTheCurrentHouseAndThoseThatCanBeVisited) {
  LaunchWithGold(500);
  // Unlocking and buying come before Open, so that the window already counts them when it is
  // built.
  StaffSaveData::AddUnlockHouseList(2);
  Buy(kLiving, kFloor);
  Open();
  EXPECT_EQ(Showing("here"), "1");
  EXPECT_EQ(Showing("lock"), "34");
  EXPECT_EQ(Slot(1)->NeedInChildren("count")->Need<engine::Text>()->GetText(),
            Concat("1 / ", LastId("meta家具表_1"), " 件家具"));
  // The taps build on each other: locked house 3 selects nothing, 1 and 2 move the selection, and
  // locked house 4 leaves it at 2. The travel button must follow the selection, and the mark for
  // the current house must not move.
  for (const auto [tapped, selected] : {std::pair{3, ""}, {1, "1"}, {2, "2"}, {4, "2"}}) {
    Tap(engine::ScreenPositionOf(Slot(tapped)).value());
    EXPECT_EQ(Showing("select"), selected);
    EXPECT_EQ(Showing("ButtonGO"), selected);
    EXPECT_EQ(Showing("here"), "1");
  }
  EXPECT_EQ(Slot(3)->NeedInChildren("how")->Need<engine::Text>()->GetText(),
            StaffTaskData::HowToUnlockHouse(3));
  EXPECT_THAT(StaffTaskData::HowToUnlockHouse(3), HasSubstr("完成"));
  RunFor(0.3f);
  KeepPicture("house_select");

  const Vec3 top = Slot(1)->Position();
  Press({540, 600});
  // Ten steps of 50 drag the list from 600 up to 1100. The finger then rests before it lets go,
  // and the list gets a second to settle.
  for (int step = 1; step <= 10; step++) DragTo({540, 600 + 50 * step});
  RunFor(0.3f);
  Release();
  RunFor(1);
  EXPECT_GT(Slot(1)->Position().y, top.y + 1);
  KeepPicture("house_select_scrolled");
  const float dragged = Slot(1)->Position().y;
  engine::Input::FeedWheel(1);
  Frames();
  EXPECT_LT(Slot(1)->Position().y, dragged);
  Tap({540, 60});
  EXPECT_FALSE(Slot(1)->IsActive());
  // A window opened again must forget both the scrolling and the selection of the last visit.
  Open();
  EXPECT_NEAR(Slot(1)->Position().y, top.y, 0.01f);
  EXPECT_EQ(Showing("select"), "");
  ASSERT_TRUE(TapOn("close"));

  // Choosing the house one is already in must also run to its end and bring the HUD back.
  TravelTo(1);
  EXPECT_TRUE(HudShows());
  Open();
  Msg_GreenholdToStaff::EnterGameScene();
  EXPECT_TRUE(RunUntil([] { return !UI::getView<StaffView_HouseSelect>(); }))
      << "the window must close with the house";
}

TEST_F(HouseSelect, GoingBackAndForthInTheMiddleOfPaymentsLosesAndDoublesNothing) {
  constexpr uint64_t kGold = 5000;
  // The full price of the first group in each of the three houses, taken from the tables. It is
  // all that may be missing from the gold at the end.
  uint64_t floors = 0;
  for (const int house : {1, 2, kFarm})
    floors += ToInt(TableNumber(Concat("meta家具表_", house), 1, "unlockAll_cost"));
  LaunchWithGold(kGold);
  for (const int house : {2, kFarm}) StaffSaveData::AddUnlockHouseList(house);
  // Looks the group up on each call, so it means the floor of whichever house is on show.
  const auto floor = [] { return Group(1, 0); };
  // Gold is either in the purse or booked as paid for some group. With 4900 saved, 100 must be
  // booked; less means lost gold, more means doubled gold.
  const auto expectBooksBalance = [&] {
    uint64_t paid = 0;
    for (const auto& [group, amount] : StaffSaveData::FurnitureCostedDic()) paid += amount;
    EXPECT_EQ(SavedGold() + paid, kGold);
    EXPECT_EQ(ShownGold(), SavedGold());
  };

  // The route is 1, 2, 4 and back to 1, so each floor gets a partial payment that is cut off after
  // a quarter of a second.
  for (const int next : {2, kFarm, 1}) {  // travels by finger, while the payment is still running
    const uint64_t before = SavedGold();
    TapTip(floor());
    RunFor(0.25f);
    TravelTo(next);
    EXPECT_LT(SavedGold(), before);
    expectBooksBalance();
  }
  for (const int next : {2, kFarm, 1}) {  // switches houses as a task does, with the furniture choice open
    OpenChoice(floor());
    ASSERT_TRUE(TapOn("card2/normal"));
    // Keeps the floor of the house being left, because floor() names another one after the switch.
    // Its preview must be gone.
    const Ref<StaffFurnitureNode> left = floor();
    SwitchTo(next);
    EXPECT_EQ(left->usingIndex(), 0);
    expectBooksBalance();
  }
  for (const int next : {2, kFarm, 1}) {  // switches while the stars for a purchase and coins are in the air
    OpenChoice(floor());
    ASSERT_TRUE(TapOn("card1/btn_select"));
    GiveGoods(static_cast<int>(ECurrencyType::Coins), 5);
    SwitchTo(next);
    EXPECT_TRUE(HudShows());
    expectBooksBalance();
    EXPECT_EQ(View_GoldAndDiamondUI::Instance()->coins->GetText(), Concat(StaffSaveData::CurrCoins()))
        << "the coins that were still in the air are missing";
  }
  // The partial payments of the first round count towards the price, so each floor has cost its
  // full price once.
  EXPECT_EQ(SavedGold(), kGold - floors);
  for (const int next : {2, kFarm, 1}) {
    TravelTo(next);
    EXPECT_EQ(floor()->usingIndex(), 1);
    EXPECT_EQ(StaffSaveData::GetExp(), TableNumber(Concat("meta家具表_", next), 1, "exp"))
        << "each house must have its own experience";
    // Stepping up to the floor again proves that its tip still works after all the switches.
    StepTo(floor());
    EXPECT_TRUE(Bubble(floor()));
  }
}

}  // namespace
