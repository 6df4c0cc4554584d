/*
 * Checks what the staff save keeps, repairs and counts. Tests write keys straight into the save or
 * go through the setters, then restart, so that the expectations read stored state and see the
 * repairs made at start. Furniture is addressed by a group and one of four variants, while
 * experience belongs to the current house, which has to be selected before it is read or added to.
 * The last test looks up table rows by house instead.
 */
#include "state/save/staff_save_data.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/content.h"
#include "engine/storage/saves.h"
#include "state/addressable_manager.h"
#include "state/save/game_data.h"
#include "state/save/staff_task_data.h"
#include "state/scene_common.h"
#include "state/tables/staff_excel_config.h"
#include "support/game_test.h"

namespace {

using namespace StaffConst;
using namespace EFunction;
using enum EFurnitureStatue;
using Save = StaffSaveData;
using Ids = std::vector<int>;

// Init has to follow Relaunch before the save is used again, and Restart keeps the two together.
// Build and Variants both walk the variants 0 to 3 of a group, so the lists in the tests are in
// that order.
class HouseSave : public GameTestBase {
 protected:
  void Restart() {
    Relaunch();
    SceneCommon::Init();
  }
  static void Build(int group) {
    for (int variant = 0; variant < 4; ++variant) Save::InitFurnitureStatue(group, variant);
  }
  static std::vector<EFurnitureStatue> Variants(int group) {
    std::vector<EFurnitureStatue> variants;
    for (int variant = 0; variant < 4; ++variant)
      variants.push_back(Save::GetFurnitureStatue(group, variant));
    return variants;
  }
};

TEST_F(HouseSave, KeepsPurchasesInstalmentsAndExperience) {
  SceneCommon::Init();
  Save::InitFurniture();
  for (int group : {1, 2, 10001}) Build(group);
  EXPECT_THAT(Variants(1), ElementsAre(Using, Lock, Lock, Lock));
  Save::SetFurnitureStatue(1, 1, Using);
  // Putting variant 3 to use demotes variant 1 to UnLock, just as variant 1 did with variant 0. A
  // group has one variant in use.
  Save::SetFurnitureStatue(1, 3, Using);
  Save::AddCostForFurniture(2, 7);
  Save::AddCostForFurniture(2, 7);
  // Zero and negative amounts are ignored, so the sum stays 10.
  for (int exp : {10, 0, -5}) Save::AddExp(exp);

  Restart();
  Save::InitFurniture();
  // Building a group again must leave its saved states alone and not return to the first variant.
  Build(1);
  EXPECT_THAT(Variants(1), ElementsAre(UnLock, UnLock, Lock, Using));
  EXPECT_EQ(Save::GetUsingFurniture(1), 3);
  EXPECT_EQ(Save::GetUsingFurniture(99), -1);
  // The group's count of 3 is the two variants bought plus the one it began with; the total below
  // is 2.
  EXPECT_EQ(Save::GetPurchasedCountByGroup(1), 3);
  EXPECT_EQ(Save::GetPurchasedTotalCount(), 2);
  EXPECT_EQ(Save::GetCostForFurniture(2), 14);
  EXPECT_EQ(Save::GetExp(), 10);

  EXPECT_FALSE(Save::IsFurnitureUnlockAllByHouse(1));
  // One bought variant in group 2 completes house 1, although variant 2 of group 1 is still
  // locked.
  Save::SetFurnitureStatue(2, 2, UnLock);
  EXPECT_TRUE(Save::IsFurnitureUnlockAllByHouse(1));
  EXPECT_FALSE(Save::IsFurnitureUnlockAllByHouse(2) || Save::IsPurchasedOverAllFurniture());
  Save::UnlockAllFurniture();
  EXPECT_TRUE(Save::IsPurchasedOverAllFurniture());
  // Unlocking everything keeps the variant in use where there is one.
  EXPECT_THAT(Variants(1), ElementsAre(UnLock, UnLock, UnLock, Using));
  EXPECT_THAT(Variants(10001), ElementsAre(UnLock, Using, UnLock, UnLock));
}

TEST_F(HouseSave, BeginsARunInTheNewestHouseAndCarriesOldExperienceToTheFirst) {
  // An old save has one experience value for all houses and may name a current house that isn't
  // the newest. Init picks 3, the last of the list, over the saved 2.
  Save::File().Set(Key_Staff_Exp, 70);
  Save::File().Set(Key_Staff_Current_House_Id, 2);
  Save::File().Set(Key_Staff_Unlock_House_List, Ids{1, 3});
  SceneCommon::Init();
  engine::SetContent(AddressableManager::GetStaffHouseRes(3), "{}");
  EXPECT_EQ(Save::CurrentHouseId(), 3);
  EXPECT_EQ(Save::GetExp(), 0);
  Save::SaveCurrentHouseId(1);
  Save::AddExp(5);
  Restart();
  // The restart has gone back to house 3, so house 1 must be selected again before its 70 + 5 can
  // be read.
  Save::SaveCurrentHouseId(1);
  EXPECT_EQ(Save::GetExp(), 75);
}

TEST_F(HouseSave, RepairsFeaturesOfOldSaves) {
  // A feature's flag alone brings its first companion or pet, and an owned one brings the flag. A
  // pet already there, such as 102, is kept without adding 101. Otherwise the number of the
  // current task decides what must be unlocked by now.
  const struct {
    const char* flag;
    Ids friends, pets;
    int task;
    std::vector<std::string> unlockedAfter;
    Ids friendsAfter, petsAfter;
  } cases[] = {
      {nullptr, {}, {}, 0, {}, {}, {}},
      {nullptr, {}, {}, 2, {}, {}, {}},  // task 2 unlocks the companion only once it is finished
      {nullptr, {1}, {102}, 0, {女友系统, 宠物系统}, {1}, {102}},
      {女友系统, {}, {}, 0, {女友系统}, {1}, {}},
      {宠物系统, {}, {}, 0, {宠物系统}, {}, {101}},
      {nullptr, {}, {}, 6, {女友系统, 商城系统}, {1}, {}},
      {nullptr,
       {},
       {},
       29,
       {女友系统, 活动关卡系统, 皮肤兑换系统, 宠物系统, 商城系统, 广告券系统, 钞票翻倍增益系统},
       {1},
       {101}},
  };
  for (const auto& old : cases) {
    Save::File().Clear();
    if (old.flag)
      Save::File().Set(Key_Staff_Function_Unlock, OrderedMap<std::string, bool>{{old.flag, true}});
    if (old.task)
      Save::File().Set(Key_Staff_Current_Task_Data, OrderedMap<int, STaskData>{{old.task, {old.task}}});
    Save::File().Set(Key_Staff_Role_Friends, old.friends);
    // Each case overwrites the pets of the one before, which are written through the player's save
    // and not through Save::File().
    engine::Saves::Player().Set("petList", old.pets);
    Restart();
    std::vector<std::string> unlocked;
    // The names are compared in the map's order, whatever their flags say.
    for (const auto& [name, isOn] : Save::FunctionUnlockDic()) unlocked.push_back(name);
    EXPECT_EQ(unlocked, old.unlockedAfter);
    EXPECT_EQ(Save::RoleFriends(), old.friendsAfter);
    EXPECT_EQ(GameData::PetList(), old.petsAfter);
  }
  // The save is still that of the last case here, the one at task 29.
  EXPECT_TRUE(Save::IsSpecialOrderUnlock() && GameData::IsHavingAdCoupon());
  EXPECT_EQ(Save::File().Get(Key_Staff_Special_Order_LastRefresh_Time, ""),
            std::to_string(Time::UtcSeconds() - 43200));
}

TEST_F(HouseSave, ARestartLeavesTheHelpersSwitchedAsThePlayerSetThem) {
  SceneCommon::Init();
  Save::SaveFunctionUnlock(女友系统);
  Save::SaveFunctionUnlock(宠物系统);
  Save::UnlockRolePets(103);
  // Each call flips a setting, so both helpers are off before the restart.
  for (const char* setting : {"isFriendAIOn", "isPetAIOn"}) GameData::SwitchSavedValue(setting);
  Restart();
  EXPECT_FALSE(GameData::isFriendAIOn || GameData::isPetAIOn);
  EXPECT_THAT(Save::RolePets(), ElementsAre(103));
}

TEST_F(HouseSave, CountsOnlyProgressOfTheCurrentTask) {
  SceneCommon::Init();
  constexpr int kNewGroups = 11;
  StaffTaskData::SaveTaskData(kNewGroups, {kNewGroups, StaffTaskStatusEnum::进行中});
  StaffTaskData::BoughtFurniture(true);
  StaffTaskData::BoughtFurniture(false);
  // Neither this nor the purchase reported with false suits the current task, so the amount stays
  // at 1.
  Msg_StaffToGreenhold::WorkDayTaskAddAmount(1);
  Restart();
  EXPECT_EQ(StaffTaskData::GetCurTypeTaskData(kNewGroups).nowAmount, 1);
}

TEST_F(HouseSave, TablesAreFoundByTheNamesInTheModels) {
  Spawn(R"({"components": [{"type": "StaffExcelConfig",
    "excel_room": [null, "Assets/Greenhold/tables/Meta房间经验表_2.csv"],
    "excel_furniture": [null, "Assets/Greenhold/tables/meta家具表_2.csv"]}]})");
  EXPECT_EQ(StaffExcelConfig::GetMetaFurnitureByName(2, "house2_玄关_鞋柜")->id, 3);
  EXPECT_EQ(StaffExcelConfig::GetRoomByName(2, "house2_书房")->id, 3);
  EXPECT_FALSE(StaffExcelConfig::GetRoomByName(2, "书房"));
  EXPECT_THAT(StaffExcelConfig::GetTargetFurnitureIdList(2, 2), ElementsAre(10005, 10006, 10007, 10008));
  EXPECT_EQ(StaffExcelConfig::GetTargetFurnitureIdList(2, -1).size(), 16u);
  // House n is found at index n - 1 of the lists: 1 has an empty place, while 0 and 3 lie outside.
  for (int house : {0, 1, 3}) EXPECT_THROW(StaffExcelConfig::RoomsOf(house), std::out_of_range);
}

}  // namespace
