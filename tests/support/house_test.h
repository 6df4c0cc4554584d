#pragma once

#include "characters/staff_move_controller.h"
#include "engine/navigation/navigation.h"
#include "engine/storage/saves.h"
#include "staff/house/staff_furniture_node.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_room.h"
#include "staff/house/staff_scene.h"
#include "staff/people/staff_role_logic.h"
#include "staff/views/staff_view_main_ui.h"
#include "support/game_test.h"
#include "support/tables.h"

// The shipped house scene with the cottage in it.
class HouseTestBase : public GameTestBase {
 protected:
  enum RoomId { kLiving = 1, kKitchen, kBedroom, kBath };
  enum LivingGroup { kFloor, kWalls, kSofa, kTable, kTelevision };

  static constexpr float kUntilFurnitureIsSolid = 2.2f;

  // Prices in gold: a group of furniture in the cottage's living room, and the extra price of its second
  // variant.
  static int PriceOf(LivingGroup group) {
    return ToInt(TableNumber("meta家具表_1", group + 1, "unlockAll_cost"));
  }
  static int SecondPriceOf(LivingGroup group) {
    return ToInt(TableNumber("meta家具表_1", group + 1, "cost2"));
  }

  // Coins for choosing the group's third variant.
  static int CoinsOf(LivingGroup group) {
    return ToInt(TableNumber("meta家具表_1", group + 1, "get_skillCoin3"));
  }
  // Stars for buying the group, and the stars that open a room of the cottage.
  static int StarsOf(LivingGroup group) { return ToInt(TableNumber("meta家具表_1", group + 1, "exp")); }
  static int StarsToOpen(int room) { return ToInt(TableNumber("Meta房间经验表_1", room, "lvExp")); }
  // Makes the living room's first four groups open the kitchen, whatever stars designers give them. Call it
  // before Enter, after each launch.
  static void LetFourGroupsOpenTheKitchen() {
    SetTableCell("Meta房间经验表_1", static_cast<int>(kKitchen), "lvExp",
                 StarsOf(kFloor) + StarsOf(kWalls) + StarsOf(kSofa) + StarsOf(kTable));
  }

  // Call it before Enter.
  static void GiveGold(int gold) { engine::Saves::Player().Set("gold", std::to_string(gold)); }

  void Enter(std::string_view firstScene = "Staff_MainScene") {
    OpenScene(firstScene);
    ASSERT_TRUE(RunUntil([] { return Hub() && Hub()->curStaffScene; }));
  }
  void EnterAndSettle() {
    Enter();
    RunFor(kUntilFurnitureIsSolid);
  }

  void SwitchTo(int houseId) {
    Hub()->ConvertScene(houseId);
    ASSERT_TRUE(RunUntil([] { return Hub()->isConvertEnd; }));
    RunFor(0.4f);  // until the change of house no longer blocks taps
  }

  static StaffManager* Hub() { return StaffManager::Instance(); }
  static StaffScene* House() { return Hub()->curStaffScene; }
  static StaffRoom* Room(int id) { return Hub()->GetRoomByRoomId(id); }
  static StaffFurnitureNode* Group(int room, int group) {
    return Room(room)->StaffFurnitureNodes().at(group);
  }
  static Vec3 PlayerAt() { return Hub()->roleLogic->Object()->Position(); }
  static void PutPlayer(Vec3 position) { Hub()->roleLogic->moveCtr()->ForceSettingPosition(position); }

  static void OpenAllRooms() {
    StaffSaveData::AddExp(1000);
    House()->RefreshExp(kZero, /*isInit=*/true);
  }

  // Opens the farm's gate, as the story of the arrival does.
  static void OpenGate() {
    if (SceneObject* gate = House()->houseTrans->FindChild("空气墙(正门)")) gate->SetActive(false);
  }

  static bool IsReachable(Vec3 target) {
    engine::NavPath path;
    return engine::Navigation::FindPath(House()->PlayerBornTrans->Position(), target, path) &&
           Length(Flat(path.corners.back() - target)) < 0.1f;
  }

  void Walk(std::string_view key, float seconds) {
    HoldKey(key);
    RunFor(seconds);
    ReleaseKey(key);
    Frames(2);
  }

  // Buys furniture as the furniture choice does, and waits until the interface is back.
  int Buy(int room, int group, int variant = 1) {
    const int result = Room(room)->Buy(group, variant);
    EXPECT_TRUE(RunUntil([] { return StaffView_MainUI::Instance()->IsMainUIShown(); }));
    return result;
  }
};
