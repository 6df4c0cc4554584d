// Arriving, buying, opening rooms and changing houses.
#include "support/house_test.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "characters/change_room.h"
#include "characters/staff_touch_joystick.h"
#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/interface/canvas.h"
#include "engine/physics/collider.h"
#include "staff/house/staff_behaviours.h"
#include "staff/house/staff_virtual_camera_manager.h"
#include "staff/people/staff_friend_ctr.h"
#include "staff/views/staff_ui_top_progress_bar.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "state/game_config.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "support/tables.h"

namespace {

using Cameras = StaffVirtualCameraManager;

// Its helpers ask for the current house, camera and progress bar on each call, so they stay right
// after a switch or a relaunch.
class HouseTest : public HouseTestBase {
 protected:
  static bool HudShows() { return StaffView_MainUI::Instance()->IsMainUIShown(); }
  // Returns null for a room without a lock badge, which the tests read as an open room.
  static SceneObject* Badge(int room) {
    return House()->rectRoomLockParent->FindChild(Concat("Tip_Lock_", room));
  }
  static Vec3 CameraAt() { return engine::Camera::Main()->Object()->Position(); }
  // Each flying star is a child of the bar's handle named "spark", so counting these children
  // tells how many are still on their way.
  static int FlyingStars() {
    return std::ranges::count(StaffView_MainUI::UI_TopProgressBar->slider_handleBar->Children(), "spark",
                              &SceneObject::name);
  }
};

// The first room is open from the start. The kitchen is therefore the next one to open, and it and
// the two rooms behind it carry badges.
TEST_F(HouseTest, ALaunchEndsInTheLivingRoomWithTheOthersLocked) {
  Enter("LoadingScene");
  Frames(3);
  EXPECT_EQ(House()->Object()->name, "房子场景-----1");
  EXPECT_LT(Distance(PlayerAt(), House()->PlayerBornTrans->Position()), 0.05f);
  EXPECT_EQ(Hub()->PlayerInRoomId(), kLiving);
  EXPECT_EQ(House()->curLockRoomId, kKitchen);
  EXPECT_FALSE(Badge(kLiving));
  EXPECT_TRUE(Badge(kKitchen));
  EXPECT_TRUE(Badge(kBedroom));
  EXPECT_TRUE(Badge(kBath));
  EXPECT_EQ(Group(kLiving, kFloor)->btnTip->LocalScale(), Vec3(engine::kCanvasUnit));
  EXPECT_TRUE(HudShows() && StaffTouchJoystick::CanTouch());
}

TEST_F(HouseTest, StandingCostsNothingAndTheCameraFollowsSoftly) {
  EnterAndSettle();
  RunFor(1);
  // The distance between camera and player at rest, used below as the place where the camera has
  // to end up again.
  const Vec3 rest = PlayerAt(), offset = CameraAt() - rest;
  // Sixty idle frames may not allocate any memory, so work added to the per-frame path must reuse
  // what it has.
  EXPECT_EQ(CountAllocations([&] { Frames(60); }), 0);
  EXPECT_EQ(PlayerAt(), rest);

  Walk("d", 0.4f);
  // Lag is how far the camera trails behind a rigid one. If the player walks 1.0 and the camera
  // moves 0.6, the lag is 0.4, which lies within the allowed 0.2 to 0.8. A rigid camera would give
  // 0.
  const float walked = PlayerAt().x - rest.x, lag = PlayerAt().x + offset.x - CameraAt().x;
  EXPECT_GT(lag, 0.2f * walked);
  EXPECT_LT(lag, 0.8f * walked);
  RunFor(2);
  EXPECT_LT(Distance(CameraAt(), PlayerAt() + offset), 0.01f);
}

TEST_F(HouseTest, AFirstPurchasePaysOnceAndItsStarsFlyToTheBar) {
  GiveGold(5000);
  Enter();
  RunFor(0.5f);
  // Called on the room itself, so the test sees the moment right after the purchase: gold, stars
  // and coins are booked at once, while the HUD is still hidden and the stars are flying.
  EXPECT_EQ(Room(kLiving)->Buy(kWalls, 3), StaffRoom::kBoughtFirst);
  EXPECT_EQ(GameData::CurrGold(), 5000u - PriceOf(kWalls));
  EXPECT_EQ(StaffSaveData::GetExp(), StarsOf(kWalls));
  EXPECT_EQ(StaffSaveData::CurrCoins(), CoinsOf(kWalls));
  EXPECT_FALSE(HudShows());

  ASSERT_GE(FlyingStars(), 8);
  const SceneObject* handle = StaffView_MainUI::UI_TopProgressBar->slider_handleBar;
  const Vec2 tip = engine::Camera::Main()->WorldToScreen(Group(kLiving, kWalls)->uiTipsPos3D);
  // The stars must start at the group's tip. Both points are compared on the screen, because the
  // tip lies in the world and the star in the interface.
  EXPECT_LT(Distance(engine::LocalToScreen(handle->FindChild("spark")).value(), tip), 2);
  ASSERT_TRUE(RunUntil(HudShows));
  Frames(2);
  EXPECT_EQ(FlyingStars(), 0);
  EXPECT_TRUE(Room(kLiving)->IsUsing(kWalls, 3));

  // Changing the variant of an owned group is reported as a repeated purchase and must leave gold,
  // stars and coins alone.
  for (const int variant : {3, 1}) EXPECT_EQ(Buy(kLiving, kWalls, variant), StaffRoom::kBoughtAgain);
  EXPECT_EQ(GameData::CurrGold(), 5000u - PriceOf(kWalls));
  EXPECT_EQ(StaffSaveData::GetExp(), StarsOf(kWalls));
  EXPECT_EQ(StaffSaveData::CurrCoins(), CoinsOf(kWalls));
}

TEST_F(HouseTest, GroupsComeOnOfferInTurnAndTheFourthOpensTheKitchen) {
  GiveGold(5000);
  // Changes the conditions before the house is entered. A test that relaunches has to call it
  // again.
  LetFourGroupsOpenTheKitchen();
  EnterAndSettle();
  const Vec3 inKitchen{-0.6f, 0, 6.5f}, resting = CameraAt();
  std::vector<int> offers;
  for (const int group : {kFloor, kWalls, kSofa}) {
    EXPECT_EQ(Buy(kLiving, group), StaffRoom::kBoughtFirst);
    offers.push_back(Room(kLiving)->unlockIndex());
  }
  // The index rises with the floor and the walls, but the sofa leaves it at 2. The table is then
  // the first group still on offer.
  EXPECT_THAT(offers, ElementsAre(1, 2, 2));
  EXPECT_EQ(Room(kLiving)->GetFirstShowFurnitureTip().index, kTable);

  EXPECT_EQ(Room(kLiving)->Buy(kTable, 1), StaffRoom::kOpenedRoom);
  // The purchase has already opened the room, but the way in stays blocked until the camera has
  // made its trip.
  EXPECT_FALSE(IsReachable(inKitchen));
  ASSERT_TRUE(RunUntil([] { return !Badge(kKitchen); }));
  // When the badge vanishes, the camera must be looking at the lock: a point one unit above its
  // centre lies within 5 pixels of the middle of the screen.
  const Vec3 seen =
      engine::Camera::Main()->WorldToScreen(Room(kKitchen)->LockCenterTrans()->Position() + kUp);
  EXPECT_LT(Distance(Vec2(seen), Vec2(540, 960)), 5);
  EXPECT_FALSE(HudShows() || StaffTouchJoystick::CanTouch());

  // The trip ends with the camera back at its resting place, control returned and the kitchen
  // reachable, while the next room keeps its badge.
  ASSERT_TRUE(RunUntil(HudShows));
  EXPECT_TRUE(StaffTouchJoystick::CanTouch());
  EXPECT_LT(Distance(CameraAt(), resting), 0.05f);
  EXPECT_TRUE(IsReachable(inKitchen));
  EXPECT_TRUE(Badge(kBedroom));
}

TEST_F(HouseTest, QuittingWhileTheStarsFlyLosesAndDoublesNothing) {
  GiveGold(5000);
  LetFourGroupsOpenTheKitchen();
  Enter();
  for (const int group : {kFloor, kWalls, kSofa}) Buy(kLiving, group, 2);
  // A preview that is never bought. After the relaunch the sofa must show variant 2, not 3.
  Room(kLiving)->Preview(kSofa, 3);
  Room(kLiving)->Buy(kTable, 3);
  // A few frames only, so the relaunch cuts into the flight of the stars.
  Frames(5);

  Relaunch();
  LetFourGroupsOpenTheKitchen();
  Enter("LoadingScene");
  std::vector<int> shown;
  for (const StaffFurnitureNode* group : Room(kLiving)->StaffFurnitureNodes()) {
    shown.push_back(group->usingIndex());
    // Exactly one variant per group may be visible, or two pieces would stand inside each other.
    EXPECT_EQ(std::ranges::count_if(group->StaffFurniture(),
                                    [](SceneObject* variant) { return variant->IsActive(); }),
              1);
  }
  // One number per group: variant 2 for the first three, 3 for the table, and 0 for the last,
  // which was not bought.
  EXPECT_THAT(shown, ElementsAre(2, 2, 2, 3, 0));
  EXPECT_EQ(GameData::CurrGold(),
            5000u - PriceOf(kFloor) - PriceOf(kWalls) - PriceOf(kSofa) - PriceOf(kTable));
  EXPECT_EQ(StaffSaveData::GetExp(), StarsToOpen(kKitchen));
  EXPECT_EQ(StaffSaveData::CurrCoins(), CoinsOf(kTable));
  EXPECT_EQ(House()->curLockRoomId, kBedroom);
  EXPECT_FALSE(Badge(kKitchen));
  Frames(3);
  EXPECT_EQ(Hub()->PlayerInRoomId(), kLiving);  // must also work after a new floor was bought
}

// The thresholds add up. If the kitchen took 10 stars and the bedroom 20, then 9 would leave room
// 2 locked, 10 and 29 room 3, and 30 room 4. A value of 5 means that none of the four rooms is
// locked, however many stars follow.
TEST_F(HouseTest, ExperiencePaysForOneRoomAfterAnother) {
  Enter();
  const int two = StarsToOpen(kKitchen), three = two + StarsToOpen(kBedroom),
            all = three + StarsToOpen(kBath);
  int saved = 0;
  for (const auto [exp, firstLocked] :
       {std::pair{two - 1, 2}, {two, 3}, {three - 1, 3}, {three, 4}, {all, 5}, {all + 900, 5}}) {
    // AddExp adds to what is saved, so only the difference from the last case is given.
    StaffSaveData::AddExp(exp - saved);
    saved = exp;
    // During initialisation the rooms open without a camera trip, so the result is false even when
    // a threshold has been reached.
    EXPECT_FALSE(House()->RefreshExp(kZero, /*isInit=*/true));
    EXPECT_EQ(House()->curLockRoomId, firstLocked) << exp;
  }
}

TEST_F(HouseTest, PricesFollowTheModeAndWhatIsOwned) {
  GiveGold(5000);
  // Of two equal prices, the first counts as the cheapest.
  SetTableCell("meta家具表_1", kSofa + 1, "cost2", SecondPriceOf(kTable));
  Enter();
  StaffFurnitureNode* sofa = Group(kLiving, kSofa);
  StaffSaveData::AddCostForFurniture(sofa->GroupId(), 24);
  // Gold already paid for the group lowers what is still asked: a price of 100 would become 76.
  EXPECT_EQ(sofa->GetFirstUnBuyCost(), PriceOf(kSofa) - 24u);
  Buy(kLiving, kSofa);
  Buy(kLiving, kTable);
  EXPECT_EQ(sofa->GetFirstUnBuyCost(), 0u);
  EXPECT_FALSE(Room(kLiving)->GetCanBoughtCheapestFurnitureGroup());

  // With the mode off, an owned group asks its second price instead of nothing. Sofa and table now
  // cost the same, so the sofa wins by order, and once its second variant is bought the table
  // follows.
  ABTestSetting::IsHotelMode = false;
  EXPECT_EQ(sofa->GetFirstUnBuyCost(), SecondPriceOf(kSofa));
  EXPECT_EQ(Room(kLiving)->GetCanBoughtCheapestFurnitureGroup(), sofa);
  Buy(kLiving, kSofa, 2);
  EXPECT_EQ(Room(kLiving)->GetCanBoughtCheapestFurnitureGroup(), Group(kLiving, kTable));
}

// Previewing another variant hides the first one, and cancelling shows it again. The size is
// compared exactly, so even slight growth from being shown a second time would fail.
TEST_F(HouseTest, PreviewsSaveNothingAndGrowNoBox) {
  EnterAndSettle();
  const auto* box = Group(kLiving, kSofa)->StaffFurniture()[0]->Get<engine::BoxCollider>();
  const Vec3 size = box->Size();
  Room(kLiving)->Preview(kSofa, 2);
  EXPECT_FALSE(box->IsActive());
  // The status of the previewed variant must still be locked, which shows that the preview did not
  // reach the save.
  EXPECT_EQ(Room(kLiving)->GetFurnitureStatue(kSofa, 2), EFurnitureStatue::Lock);
  Room(kLiving)->Cancel(kSofa);
  RunFor(kUntilFurnitureIsSolid);
  EXPECT_TRUE(box->IsActive() && !box->IsTrigger());
  EXPECT_EQ(box->Size(), size);
}

TEST_F(HouseTest, ASaveThatUsesNoVariantShowsTheWornOne) {
  Enter();
  // Marks the only used variant as merely unlocked, so the save names none in use. After the
  // relaunch the group has to fall back to index 0.
  StaffSaveData::SetFurnitureStatue(Group(kLiving, kSofa)->GroupId(), 0, EFurnitureStatue::UnLock);
  Relaunch();
  Enter();
  EXPECT_EQ(Group(kLiving, kSofa)->usingIndex(), 0);
}

TEST_F(HouseTest, PartsMissingInTheTablesAreReportedAndLeftOut) {
  // Renames a furniture group and a room in the tables only. The errors name both by their old
  // names, and the living room is left with four of its five groups.
  EditTable("meta家具表_1", "客厅_茶几", "客厅_钢琴");
  EditTable("Meta房间经验表_1", "厨房", "车库");
  Enter();
  EXPECT_THAT(TakeErrors(),
              ElementsAre(HasSubstr("家具 house1_客厅_茶几 不存在"), HasSubstr("房间 house1_厨房 不存在")));
  EXPECT_EQ(Room(kLiving)->StaffFurnitureNodes().size(), 4u);

  StaffSaveData::AddExp(StarsToOpen(kKitchen));  // enough for the kitchen, which is missing
  EXPECT_FALSE(House()->RefreshExp(kZero, /*isInit=*/false))
      << "the camera would wait for a room that doesn't exist";
  EXPECT_TRUE(RunUntil(HudShows));
}

// Has no expectation of its own: entering and running for a second with the switch already on,
// before any house exists, is the whole test.
TEST_F(HouseTest, TheDebugSwitchWaitsForTheHouse) {
  SceneCommon::Init();
  GameConfig::instance->debug = ESwitchType::Open;
  Enter();
  RunFor(1);
}

TEST_F(HouseTest, APieceThatIsNeverOfferedIsReported) {
  Enter();
  StaffFurnitureNode* sofa = Group(kLiving, kSofa);
  SceneObject* pieces = sofa->Object()->NeedChild(0);
  // Copies an existing piece into a fourth one and initialises the group again, so that its piece
  // count no longer agrees with the catalogue. The message must name both the group and the
  // surplus piece.
  Copy(pieces->NeedChild(1), pieces)->name = "沙发_lv4";
  sofa->Init(Room(kLiving), sofa->GroupName(), sofa->FurnitureData(), 1);
  EXPECT_THAT(TakeErrors(),
              ElementsAre(testing::AllOf(HasSubstr("catalog.json: house1_客厅_沙发 has 4 pieces"),
                                         HasSubstr("leave out 沙发_lv4"))));
}

TEST_F(HouseTest, AfterAChangeOfHousesThePlayerIsInTheNewHousesRoom) {
  EnterAndSettle();
  const Ref<StaffScene> cottage = House();
  int arrivedIn = 0;
  // The callback reads the house id itself, so a value of 2 shows that it runs after the houses
  // were exchanged.
  Hub()->ConvertScene(2, [&] { arrivedIn = House()->houseId(); });
  // At this moment the change is still under way: the old house stays visible, while the HUD and
  // walking are already switched off.
  RunFor(0.9f);
  EXPECT_TRUE(cottage->Object()->IsActive());
  EXPECT_FALSE(HudShows() || *MetaHandler::ChangeRoom::OpenData::canNav);

  ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
  EXPECT_EQ(arrivedIn, 2);
  EXPECT_FALSE(cottage->Object()->IsActive());
  EXPECT_TRUE(HudShows() && *MetaHandler::ChangeRoom::OpenData::canNav);
  EXPECT_EQ(Hub()->PlayerInRoomId(), 1);
  EXPECT_TRUE(IsReachable({-3, 0, 2.55f}));  // the cottage's table was here

  // On the way back nothing has to load, so the houses are exchanged within one frame.
  SwitchTo(1);
  // The same object as before, so the house was kept and not loaded a second time.
  EXPECT_EQ(House(), cottage);
  EXPECT_EQ(Hub()->PlayerInRoomId(), kLiving);
  Walk("s", 1);
  // Outside the rooms the id is -1.
  EXPECT_EQ(Hub()->PlayerInRoomId(), -1);
}

TEST_F(HouseTest, NoSwitchLeavesTheInterfaceHidden) {
  EnterAndSettle();
  // Changing to the house one is already in must finish within the call, or the interface would
  // wait for an arrival that never comes.
  Hub()->ConvertScene(1);
  EXPECT_TRUE(Hub()->isConvertEnd && HudShows());

  // A house that doesn't exist has to be reported, and the old one must stay active with its id
  // unchanged.
  SwitchTo(99);
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("house99")));
  EXPECT_EQ(Hub()->houseId, 1);
  EXPECT_TRUE(House()->Object()->IsActive());
  EXPECT_TRUE(HudShows());

  StaffSaveData::AddExp(StarsToOpen(kKitchen));
  House()->RefreshExp(kZero, /*isInit=*/false);
  // The camera is on its way to the kitchen.
  ASSERT_TRUE(RunUntil([] { return !StaffTouchJoystick::CanTouch(); }));
  // The switch cuts off the trip to the kitchen, so it must give back the HUD and the joystick
  // that the trip had taken.
  SwitchTo(2);
  EXPECT_TRUE(HudShows() && StaffTouchJoystick::CanTouch());
  SwitchTo(1);
  RunFor(0.1f);
  // The kitchen counts as opened although its camera trip never ended, so its badge must not
  // return.
  EXPECT_FALSE(Badge(kKitchen));
}

TEST_F(HouseTest, AfterADaysWorkThePlayerStandsWhereHeLeft) {
  GameConfig::buildTypeOfRun = EBuildType::WorldTest;  // this build skips the level
  Enter();
  Walk("d", 0.4f);
  RunFor(1);
  const Vec3 left = PlayerAt();
  const Ref<StaffScene> before = House();
  Msg_GreenholdToStaff::EnterGameScene();
  // The conditions go from left to right: the old house has to be destroyed first, then the new
  // hub must exist, and only then can it be asked for its house.
  ASSERT_TRUE(RunUntil([&] { return !before && Hub() && Hub()->curStaffScene; }));
  RunFor(0.5f);
  // The day has been counted although no level was played.
  EXPECT_EQ(GameData::CurrLevel(), 2);
  EXPECT_LT(Distance(PlayerAt(), left), 0.01f);
  EXPECT_TRUE(HudShows() && StaffTouchJoystick::CanTouch());
}

TEST_F(HouseTest, TakingOverTheCompanionTradesTheBodiesPlaces) {
  Enter();
  EXPECT_FALSE(Hub()->friendCtr);
  StaffSaveData::UnlockRoleFriends(1);
  Hub()->CreateFriends();
  Hub()->changeSkinStage = SceneObject::Create("stage")->Add<StaffChangeSkinStage>();
  RunFor(kUntilFurnitureIsSolid);
  const Ref<SceneObject> companion = Hub()->friendCtr->Object();

  // Steering role 0 changes nothing, so the HUD stays. Steering role 1 hides it for a moment and
  // exchanges the places.
  for (const int steered : {0, 1}) {
    // Both places are taken before the change. They must lie more than 0.3 apart, or the tolerance
    // of 0.05 below could not tell an exchange from standing still.
    const Vec3 his = PlayerAt(), hers = companion->Position();
    ASSERT_GT(Distance(his, hers), 0.3f);
    EquipmentManager::Instance()->SaveCurrentControlRoleID(steered);
    Hub()->RefreshRoleSkin();
    EXPECT_EQ(HudShows(), steered == 0);
    ASSERT_TRUE(RunUntil(HudShows));
    EXPECT_LT(Distance(PlayerAt(), steered ? hers : his), 0.05f);
    EXPECT_LT(Distance(companion->Position(), steered ? his : hers), 0.05f);
    // The companion's body becomes the master role, so the two roles trade bodies and must never
    // end up as the same one.
    EXPECT_EQ(Hub()->GetMasterRole()->Object() == companion, steered == 1);
    EXPECT_NE(Hub()->GetMasterRole(), Hub()->GetFriendRole());
    EXPECT_TRUE(StaffTouchJoystick::CanTouch());
  }
}

TEST_F(HouseTest, ANewCameraMoveDropsTheCallbackOfTheLast) {
  Enter();
  std::vector<int> called;
  const Vec3 target{2, 1, 7};
  // The first two moves are replaced after five frames each, before they arrive. Only the third
  // may report its arrival, and the view must end at its target.
  Cameras::ActiveLookFurniture(kZero, [&] { called.push_back(1); }, /*canNotOperate=*/true);
  Frames(5);
  Cameras::ActiveStaffGuideLookAtObject(kOne, [&] { called.push_back(2); }, /*canNotOperate=*/true);
  Frames(5);
  Cameras::ActiveStaffGuideLookAtObject(target, [&] { called.push_back(3); }, /*canNotOperate=*/true);
  RunFor(1);
  EXPECT_LT(Distance(*Cameras::lastLookAtPos, target), 0.001f);
  EXPECT_FALSE(StaffTouchJoystick::CanTouch());
  // Records how many operation locks remain when the camera is released. The expected list is 3
  // for the last move and then 0, so none of the three moves may leave its lock behind.
  Cameras::UnActiveStaffGuideVcam([&] { called.push_back(StaffNotCanOperate::PopCount()); });
  RunFor(1);
  EXPECT_THAT(called, ElementsAre(3, 0));
}

}  // namespace
