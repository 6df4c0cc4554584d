// The files that the game loads for a day, an order or a tool must all exist. Most of their addresses are
// composed from table cells.
#include "engine/assets/content.h"
#include "state/addressable_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"

namespace {

class ListedFiles : public GameTestBase {
 protected:
  ListedFiles() { SceneCommon::Init(); }

  static AddressableManager& Lists() { return *AddressableManager::Instance(); }

  // An empty list fails as well, since the loop alone would accept it. Each key is looked up as a
  // list of one, so that the message names the very key that finds nothing.
  static void ExpectFiles(const AddressableManager::Keys& keys) {
    EXPECT_FALSE(keys.empty());
    for (const std::string& key : keys) EXPECT_FALSE(engine::FindAddresses({&key, 1}).empty()) << key;
  }
};

TEST_F(ListedFiles, OfEveryDayExist) {
  for (const 新关卡表_Entity& day : NewConfig::data_Level().Level) {
    SCOPED_TRACE(Concat("day ", day.id));
    // The lists are made for the current day, so it has to be set before they are asked for.
    GameData::SetCurrLevel(day.id);
    ExpectFiles(Lists().GetTestLevelRes());
    ExpectFiles(Lists().GetMapRes());
  }
  ExpectFiles(AddressableManager::GetStaffSilentResName());
}

TEST_F(ListedFiles, OfEverySpecialOrderExist) {
  SpecLevelHandle::s_canEnter = true;
  SpecLevelHandle::s_specLevel = 0;
  for (const 活动关卡表_Entity& order : NewConfig::data_activityLevel().activityLevel) {
    // The level is raised before it is used, so the first order is level 1. The assertion makes
    // sure that the level and the row of the table stay in step.
    SpecLevelHandle::s_specLevel = *SpecLevelHandle::s_specLevel + 1;
    ASSERT_EQ(SpecLevelHandle::activityLevelConfigData().id, order.id);
    ExpectFiles(Lists().GetLevelRes());
    const SpecLevelHandle::Logo logo = SpecLevelHandle::LogoOf(order.level_name);
    ExpectFiles({logo.front, logo.back});
  }
}

TEST_F(ListedFiles, OfEveryToolAtEveryRankExist) {
  constexpr int kBeyondTheLastRank = 30;
  AddressableManager::Keys keys;
  for (const 工具表_Entity& tool : NewConfig::data_Tools().Tools) {
    const auto kind = static_cast<EToolsType>(tool.id);
    // The files are asked for before the level is raised, so the first rank is included. The tool
    // goes on past its last rank, where the addresses must still lead to files.
    for (int level = 0; level < kBeyondTheLastRank; ++level) {
      AddressableManager::GetRoleToolsRes(keys, kind);
      GameData::AddToolLevelById(kind, 1);
    }
  }
  // Shows that the levels really rose. Otherwise the same files of the first rank would be checked
  // 30 times.
  EXPECT_THAT(keys, testing::Contains(testing::EndsWith("_lv3.prefab")));
  ExpectFiles(keys);
}

TEST_F(ListedFiles, OfTheHouseWithEverySkinExist) {
  // The list depends on the skins that are owned, so all of them are added first.
  ItemDataSystem::AddStackableItemList(ItemDataSystem::GetTypeItems(ItemTypeEnum::皮肤));
  ExpectFiles(Lists().GetStaffRes());
}

}  // namespace
