/*
 * Checks the numbers that drive a role: speed, work and load with skins, upgrades outside and
 * inside test mode, prices, and the values of tools. Expected values come from the loaded tables
 * where possible, and a test that needs special rows edits them before SceneCommon::Init reads
 * them.
 */
#include "state/role_data.h"

#include "state/level_test_mode.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/tables.h"

namespace {

class RoleNumbers : public GameTestBase {
 protected:
  // The head is passed as the part for every skin, so the slot must come from the skin itself.
  static void Wear(int role, std::initializer_list<int> skins) {
    for (int skin : skins) EquipmentManager::Instance()->EquipmenetSkin(role, skin, ESkinPart::头部);
  }
  static float OfMowing(std::string_view column) {
    return TableNumber("步骤对应倍率表", "割草_草坪", column);
  }
  static void StartMowing(int upgradeLevel = 1) {
    const StepData step(EnumGameStepType::割草_草坪);
    RoleData::InitData({upgradeLevel, upgradeLevel, upgradeLevel, step}, step);
  }
};

TEST_F(RoleNumbers, GrowWithTheSkinsShownAndCountASuitOnce) {
  SceneCommon::Init();
  Wear(0, {11112, 12101, 11406});  // load +10 %, both +5 %, speed +2 %
  // Percentages add up before they multiply. Speed gains 5 + 2 = 7 %, so 4 becomes 4.28 and 2
  // becomes 2.14. Load gains 10 + 5 = 15 %, so 10 becomes 11.5. A suit counted for both of its
  // slots would give more.
  const auto numbers = SkinData::GetSkinData(0, 4, 2, 10);
  EXPECT_FLOAT_EQ(numbers.moveSpd, 4.28f);
  EXPECT_FLOAT_EQ(numbers.workSpd, 2.14f);
  EXPECT_FLOAT_EQ(numbers.capacity, 11.5f);
  EXPECT_EQ(numbers.nonWorkMoveSpeed, 4);

  EquipmentManager::Instance()->SaveCurrentControlRoleID(1);
  // The player now shows the look of role 1, who wears nothing, so no bonus is left. Role 1 has
  // taken over the 15 % for load, which her own numbers show below.
  EXPECT_EQ(SkinData::GetSkinData(0, 4, 2, 10).moveSpd, 4);
  StartMowing();
  RoleData::InitGirlFriendData(1);
  RoleData::InitPetDogData(101);
  RoleData::InitBaseAndSkinData();
  EXPECT_FLOAT_EQ(RoleData::FriendDicBaseAndSkinData->Get(1).capacity, OfMowing("capacity_ai") * 1.15f);
  EXPECT_EQ(RoleData::FriendDicBaseAndSkinData->Get(101).capacity, OfMowing("capacity_dog"));
  // Each companion or pet may be set up only once.
  EXPECT_THROW(RoleData::InitPetDogData(101), std::logic_error);
}

TEST_F(RoleNumbers, CountUpgradesOnlyInTestModeAndCostNoMemory) {
  SceneCommon::Init();
  StartMowing(5);
  const float speed = OfMowing("moveSpeed_player"), load = OfMowing("capacity_player");
  // Level 5 must not change the sum here. Reading the numbers must also allocate nothing.
  EXPECT_EQ(CountAllocations(
                [&] { EXPECT_FLOAT_EQ(RoleData::baseMoveSpeed() + RoleData::capacity(), speed + load); }),
            0);
  LevelTestMode::isOn = true;
  EXPECT_FLOAT_EQ(RoleData::baseMoveSpeed(), 5 * speed);
  EXPECT_FLOAT_EQ(RoleData::workMoveSpeed(), 5 * OfMowing("workSpeed_player"));
  EXPECT_FLOAT_EQ(RoleData::capacity(), 5 * load);
}

TEST_F(RoleNumbers, PricesFollowLevelAndCity) {
  // The highest 64-bit value must pass from the table to the price without loss.
  EditTable("属性倍率表", "2,1,1,1,63,", "2,1,1,1,18446744073709551615,");
  SceneCommon::Init();
  const BaseData levels{.strengthLevel = 2, .speedLevel = 3};
  EXPECT_EQ(levels.power_price(), UINT64_MAX);
  EXPECT_EQ(levels.speed_price(), 89u);

  StartMowing();
  // The cost is 2000 from city 5 on, and also for city 0.
  for (const auto& [city, cost] : {std::pair{1, 500}, {4, 1600}, {5, 2000}, {7, 2000}, {0, 2000}}) {
    const 新关卡表_Entity level{.city = city};
    GameData::currentConfLevel = &level;
    EXPECT_EQ(RoleData::hireData->front().cost(), cost);
  }
}

TEST_F(RoleNumbers, ToolsGainByLevelAndByRank) {
  SetTableRows("工具表", R"(1,锤子,,,,,,,"5,10,20",10,2,"3,6,12")");
  SceneCommon::Init();
  // The ranks begin at levels 5, 10 and 20. A value is 10 + 2 * level plus the bonus of the
  // current rank alone: level 12 gives 10 + 24 + 6 = 40 and level 20 gives 10 + 40 + 12 = 62.
  // Level 0 is worth 0, without the base of 10.
  const std::tuple<int, int, float, bool> cases[] = {{0, -1, 0, false}, {4, -1, 18, false},
                                                     {5, 0, 23, true},  {12, 1, 40, false},
                                                     {20, 2, 62, true}, {21, 2, 64, false}};
  for (const auto& [level, rank, value, isRank] : cases) {
    EXPECT_EQ(ConfData::GetRankByIdAndLevel(EToolsType::锤子, level), rank);
    EXPECT_EQ(ConfData::GetToolValueById(EToolsType::锤子, level), value);
    EXPECT_EQ(ConfData::IsRank(EToolsType::锤子, level), isRank);
  }
}

}  // namespace
