/*
 * Drives the inventory and the skin album through their static calls and compares the results with
 * exact lists. The usual path is to put table rows in place, call SceneCommon::Init, add items and
 * then query. Relaunch followed by Init shows what the save has kept. OwnedItems maps an id to the
 * number owned and how many of these count as new, and the album draws on the same items.
 * Inventory and Album are aliases of one fixture, so they share its set-up.
 */
#include "state/save/item_data_system.h"

#include "engine/assets/assets.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "state/addressable_manager.h"
#include "state/save/equipment_manager.h"
#include "state/save/skin_manual_system.h"
#include "state/scene_common.h"
#include "state/staff_global_data.h"
#include "state/tables/new_config.h"
#include "support/game_test.h"
#include "support/tables.h"

namespace {

using Inventory = GameTestBase;
using Album = GameTestBase;
using Items = ItemDataSystem;

constexpr int kHat = 11107, kTop = 11207, kShoes = 11406, kSuit = 12101;

TEST_F(Inventory, CountsStacksAndKeepsThemInTheOrderOfGetting) {
  SceneCommon::Init();
  Items::AddStackableItemList({kShoes, kHat, kHat, kTop, 101});
  Items::ClearSkinPartNewAble(ESkinPart::头部);
  Items::AddStackableItem(kHat, 3);
  Items::RemoveStackableItem(kHat, 4);
  // The last argument decides what becomes of an entry that reaches zero: false keeps it as {0,
  // 0}, true erases it, so 101 is absent below. Removing 102, which isn't owned, must not create
  // an entry.
  Items::RemoveStackableItem(kTop, 1, false);
  Items::RemoveStackableItem(101, 1, true);
  Items::RemoveStackableItem(102, 1, true);

  Relaunch();
  SceneCommon::Init();
  // Hats: 2 + 3 - 4 = 1. Shoes stay first because they were got first, although their id is larger
  // than the hat's.
  const OrderedMap<int, StackableItem> expected{{kShoes, {1, 1}}, {kHat, {1, 0}}, {kTop, {0, 0}}};
  EXPECT_EQ(Items::OwnedItems(), expected);
  // The top still has an entry, but with a count of zero it isn't listed.
  EXPECT_THAT(Items::GetTypeItemsFromSaveData(ItemTypeEnum::皮肤), ElementsAre(kShoes, kHat));
}

TEST_F(Inventory, ASuitIsNewAsTopAndAsTrousers) {
  SceneCommon::Init();
  Items::AddStackableItemList({kSuit, kHat, 2001, 777});  // the table has no 777
  // The suit counts once although it fills two parts; 2001 and the unknown 777 add nothing.
  EXPECT_EQ(Items::GetAllNewAbleCount(), 2);
  EXPECT_TRUE(Items::HasSkinPartNewAble(ESkinPart::上衣));
  EXPECT_FALSE(Items::HasSkinPartNewAble(ESkinPart::鞋子));
  // Clearing either part of a suit takes the mark off the whole suit.
  Items::ClearSkinPartNewAble(ESkinPart::裤子);
  EXPECT_THAT(Items::GetHasNewAbleSkin(), ElementsAre(kHat));
}

TEST_F(Inventory, OffersARoleOnlyWhatTheOthersLeave) {
  SceneCommon::Init();
  Items::AddStackableItemList({kHat, kTop, kTop});
  EquipmentManager::Instance()->EquipmenetSkin(1, kHat, ESkinPart::头部);
  EquipmentManager::Instance()->EquipmenetSkin(1, kTop, ESkinPart::上衣);
  // Role 1 wears the one hat and one of two tops, which leaves 1 - 1 = 0 hats and 2 - 1 = 1 top
  // for role 0. Role 1 is also offered what it wears itself.
  EXPECT_THAT(Items::GetFirstNotEmptySkin(0), ElementsAre(kTop));
  EXPECT_THAT(Items::GetFirstNotEmptySkin(1), ElementsAre(kHat, kTop));
}

TEST_F(Inventory, DrawsFromPacksByWeight) {
  SetTableRows("道具礼包表", "1,2003,11107,30\n2,2003,11108,0\n3,2003,11207,70\n4,2002,2003,1\n");
  SceneCommon::Init();
  // Weights 30, 0 and 70 split the range at 0.30, so 0.295 falls to the hat and 0.305 to the top,
  // while 11108 has no share.
  Random::Script({0.295f, 0.305f});
  EXPECT_THAT(Items::OpenGiftBag(2003, /*isGet=*/false), ElementsAre(kHat, kTop));
  EXPECT_TRUE(Items::OwnedItems().empty());

  Items::AddStackableItem(2002, 1);  // this pack contains the pack 2003
  Random::Script({0, 0, 0.99f, 0.99f});
  EXPECT_THAT(Items::OpenGiftBag(2002, /*isGet=*/true), ElementsAre(kTop, kTop));
  // The opened pack stays as an empty entry, and the inner pack is resolved to its items without
  // entering the inventory.
  const OrderedMap<int, StackableItem> expected{{2002, {0, 0}}, {kTop, {2, 2}}};
  EXPECT_EQ(Items::OwnedItems(), expected);
}

TEST_F(Inventory, KeepsAPackThatContainsNothing) {
  SetTableRows("道具礼包表", "1,2002,11107,0\n");
  SceneCommon::Init();
  // 2001 has no row here and 2002 has one of weight 0. Nothing can be drawn from either, so the
  // pack must not be used up.
  for (int pack : {2001, 2002}) {
    Items::AddStackableItem(pack, 1);
    EXPECT_THAT(Items::OpenGiftBag(pack, /*isGet=*/true), IsEmpty());
    EXPECT_EQ(Items::GetStackCount(pack), 1);
  }
  EXPECT_THAT(TakeErrors(), ElementsAre("礼包的编号错误"));
}

TEST_F(Inventory, FindsASkinsModelByPartAndSex) {
  EditTable("道具表", "11207,帆布_上衣_1,皮肤,上衣,1,0", "11207,帆布_上衣_1,皮肤,上衣,1,2");
  SceneCommon::Init();
  using enum ESkinPart;
  // The lookup fails on purpose: its error message reveals the address it has built. An id of -1
  // leads to the default model.
  const std::tuple<int, ESkinPart, const char*> cases[] = {
      {-1, 头部, "/默认/默认_头部_女.prefab"}, {-1, 鞋子, "/默认/默认_鞋子.prefab"},
      {kHat, 头部, "/帆布_头部_1_女.prefab"},  {kShoes, 鞋子, "/帆布_鞋子_1.prefab"},
      {kTop, 上衣, "/帆布_上衣_1_女.prefab"},  {kSuit, 裤子, "/上下装/背带_裤子_绿.prefab"},
  };
  for (const auto& [id, part, file] : cases) {
    EXPECT_FALSE(Items::GetSkinModel(id, part, ESex::女)) << "nothing is loaded";
    EXPECT_THAT(TakeErrors(), ElementsAre(Concat("找不到模型 Assets/Arts/装扮皮肤功能/prefabs/部件", file)));
  }
}

TEST_F(Inventory, EverySkinsModelsComeWithTheHousesFiles) {
  SceneCommon::Init();
  Tessel::Entrance();
  const std::vector<int> skins = Items::GetTypeItems(ItemTypeEnum::皮肤);
  Items::AddStackableItemList(skins);
  bool loaded = false;
  Res::loadAddressableRes(AddressableManager::Instance()->GetStaffRes(), [&] { loaded = true; });
  ASSERT_TRUE(RunUntil([&] { return loaded; }));

  using enum ESkinPart;
  for (ESex sex : {ESex::男, ESex::女}) {
    for (ESkinPart part : {头部, 上衣, 裤子, 鞋子}) {
      std::vector<int> wearable = Items::GetSubTypeItems(ItemTypeEnum::皮肤, EnumName(part));
      // A suit has a sub-type of its own in the table but needs a model for both of these parts.
      if (part == 上衣 || part == 裤子)
        std::ranges::copy(Items::GetSubTypeItems(ItemTypeEnum::皮肤, "上下装"), std::back_inserter(wearable));
      wearable.push_back(RoleSkinData::kNothing);
      for (int id : wearable) EXPECT_TRUE(Items::GetSkinModel(id, part, sex)) << id << " has no model";
    }
  }

  const auto list = engine::LoadNow<AssetPathSO>("Assets/Greenhold/settings/AssetPathSO.asset");
  const std::vector<std::string> files =
      engine::AddressesBelow(StaffGlobalData::ResPath().RolePartPath + "/");
  for (const std::string& file : files)
    EXPECT_TRUE(std::ranges::count(list->pathList, file)) << list->address << " lacks " << file;
  for (const std::string& path : list->pathList)
    EXPECT_TRUE(std::ranges::count(files, path))
        << list->address << " names " << path << ", which doesn't exist";
}

TEST_F(Album, PaysEachStageForSkinsEverOwned) {
  SetTableRows("皮肤图鉴表", "1,2,4,10\n2,3,4,10\n");
  SceneCommon::Init();
  Items::AddStackableItemList({kSuit, kSuit, 101});
  // Two suits are one skin and 101 is none, so the first stage, which asks for 2 different skins,
  // isn't reached.
  EXPECT_FALSE(SkinManualSystem::IsAbleToGetReward());
  Items::AddStackableItem(kHat, 1);
  Items::RemoveStackableItem(kHat, 1);
  EXPECT_THAT(SkinManualSystem::GetOwnedSkinData(), ElementsAre(kHat, kSuit));
  EXPECT_TRUE(SkinManualSystem::IsAbleToGetReward());

  SkinManualSystem::StageIncrease();
  EXPECT_FALSE(SkinManualSystem::IsAbleToGetReward());
  Items::AddStackableItem(kTop, 1);
  SkinManualSystem::StageIncrease();
  EXPECT_FALSE(SkinManualSystem::IsAbleToGetReward()) << "all stages have been claimed";
  EXPECT_EQ(SkinManualSystem::GetLastStageQuest()->id, 2);
}

TEST_F(Album, MovesItsRunOfSkinsAndNeverPastTheEnd) {
  // The run from 11107 to 11412 ends up at index 1 in both cases: moved ahead of 12101 in the
  // first, and behind it in the second, where that is already the end.
  const std::pair<std::vector<int>, std::vector<int>> cases[] = {
      {{11001, 12101, 11107, 11412, 11500}, {11001, 11107, 11412, 12101, 11500}},
      {{11107, 11200, 11412, 12101}, {12101, 11107, 11200, 11412}},
  };
  for (const auto& [table, album] : cases) {
    Relaunch();
    std::string rows;
    for (int id : table) rows += Concat(id, ",,皮肤,,,,,,,,\n");
    SetTableRows("道具表", rows);
    SceneCommon::Init();
    EXPECT_EQ(SkinManualSystem::GetSkinManual(), album);
  }
}

}  // namespace
