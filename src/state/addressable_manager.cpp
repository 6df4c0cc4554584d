/*
 * Builds the lists of addresses and labels to load for the house, the map and a level, from the
 * tables, the player's save and the test groups. Two flags, one for the house and the map together
 * and one for levels, hold back labels that an earlier list has already brought. Keys that belong
 * to a level are also collected in m_curHouseDependentResName_. UnloadHouseDependentRes empties
 * that collection and releases its assets, except for those that a shared label covers.
 */
#include "state/addressable_manager.h"

#include <stdexcept>

#include "engine/assets/content.h"
#include "framework/tessel/res.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/equipment_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "state/spec_level_handle.h"
#include "state/staff_global_data.h"
#include "state/step_facts.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"

namespace {

using Keys = AddressableManager::Keys;

constexpr int kFarmHouse = 4;  // this house has only one furniture style
constexpr int kEmployeeModels = 4;
// This is part of a suit's name. The names of the suit's top and trousers have 上衣 or 裤子 instead.
constexpr std::string_view kSuit = "上下装";
constexpr char kStaffLabel[] = "Staff_Game";
constexpr char kColourGameLabel[] = "MiniGame";
constexpr char kLayoutFolder[] = "Assets/Game/ArtAsset/房间_关卡/Garden/";
// These labels load only once per run, so their assets must stay loaded, even if a level lists them too.
const Keys kSharedLabels{AddressableManager::DefaultLabel, AddressableManager::GameAudio,
                         AddressableManager::GameLabel, AddressableManager::WorldLabel, kStaffLabel};

EnumGameStepType ParseStep(std::string_view name) {
  const std::optional<EnumGameStepType> step = engine::ParseEnum<EnumGameStepType>(name);
  if (!step) throw std::invalid_argument(Concat('"', name, "\" is no kind of work"));
  return *step;
}

std::string Area(std::string_view name) { return Concat(GlobalData::TriggerAreaPath, name, ".prefab"); }
std::string Prop(std::string_view name) { return Concat(GlobalData::OutRoomToolsPath, name, ".prefab"); }

// A skin has one model for everyone, or one for each sex. If there is no model, returns the first address
// anyway, so that loading it logs an error.
Keys ModelsOfSkin(std::string_view stem) {
  // For a stem ending in /a, the candidates are a.prefab, a_男.prefab and a_女.prefab. Those without
  // an address are dropped, so a skin may yield one, two or three models.
  Keys models{Concat(stem, ".prefab"), Concat(stem, "_男.prefab"), Concat(stem, "_女.prefab")};
  if (std::ranges::none_of(models, engine::HasAddress)) return {models.front()};
  std::erase_if(models, [](const std::string& model) { return !engine::HasAddress(model); });
  return models;
}

void AddAll(Keys& list, const Keys& names) {
  for (const std::string& name : names) AddressableManager::AddResName(list, name);
}

}  // namespace

Keys AddressableManager::GetMainSceneRes() {
  return GameConfig::instance->mainSceneType == EMainSceneType::Meta_Staff ? GetStaffRes() : GetMapRes();
}

Keys AddressableManager::GetStaffRes() {
  Keys keys = GetStaffSkinRes();
  if (!addInWorldOnce_) {
    addInWorldOnce_ = true;
    AddAll(keys, {DefaultLabel, GameAudio, kStaffLabel, GetStaffHouseRes(StaffSaveData::CurrentHouseId())});
  }
  AddResName(keys, "Assets/GameStaff/Prefab/UI/StaffView_HouseSelect.prefab");
  return keys;
}

Keys AddressableManager::GetMapRes() {
  Keys keys = GetStaffSkinRes();  // the player wears these skins in levels too
  keys.push_back(FormatText("{0}地图{1}.prefab", GlobalData::MapTemplatePath, GetCurCityId()));
  if (!addInWorldOnce_) AddAll(keys, {DefaultLabel, WorldLabel});
  addInWorldOnce_ = true;
  return keys;
}

Keys AddressableManager::GetStaffSkinRes() {
  const OrderedMap<int, StackableItem> owned = ItemDataSystem::OwnedItems();
  // In a repaired save, a role may wear skins that the player doesn't own.
  const std::vector<int> worn = EquipmentManager::Instance()->GetAllRoleUsedEquip();
  Keys keys;
  for (const 道具表_Entity& item : NewConfig::data_Items().Items) {
    if (item.type != ItemTypeEnum::皮肤) continue;
    if (!owned.Contains(item.id) && std::ranges::count(worn, item.id) == 0) continue;
    const StaffResPath_SO& folders = StaffGlobalData::ResPath();
    // Each of these two suits is listed with the halves for one sex, 女 for the white one and 男 for
    // the black one. They must be tested before the search for kSuit, which their names would
    // match as well.
    if (item.name == "礼服_上下装_白_4") {
      keys.push_back(folders.RolePartPath2 + "/礼服_上衣_白_4_女.prefab");
      keys.push_back(folders.RolePartPath2 + "/礼服_裤子_白_4_女.prefab");
    } else if (item.name == "礼服_上下装_黑_4") {
      keys.push_back(folders.RolePartPath2 + "/礼服_上衣_黑_4_男.prefab");
      keys.push_back(folders.RolePartPath2 + "/礼服_裤子_黑_4_男.prefab");
    } else if (const size_t at = item.name.find(kSuit); at != std::string::npos) {
      for (const char* half : {"上衣", "裤子"}) {
        // The replacement works on a copy, since the position must fit the full name again for the
        // second half: a_上下装_b becomes a_上衣_b and then a_裤子_b.
        const std::string name = std::string(item.name).replace(at, kSuit.size(), half);
        AddAll(keys, ModelsOfSkin(Concat(folders.RolePartPath2, "/", name)));
      }
    } else {
      AddAll(keys, ModelsOfSkin(Concat(folders.RolePartPath, "/", item.name)));
    }
    keys.push_back(Concat(folders.RolePartIconPath, "/", item.name, ".png"));
  }
  return keys;
}

Keys AddressableManager::GetStaffUsingSkinRes() {
  EquipmentManager* equipment = EquipmentManager::Instance();
  Keys keys;
  for (int companion : StaffSaveData::RoleFriends()) {
    const int wearer = equipment->GetUsingSkinRoleID(companion);
    for (ESkinPart part : {ESkinPart::头部, ESkinPart::上衣, ESkinPart::裤子, ESkinPart::鞋子}) {
      keys.push_back(ItemDataSystem::GetSkinModelPath(equipment->GetEquipedSkinID(wearer, part), part,
                                                      StaffSaveData::GetSexById(wearer)));
    }
  }
  return keys;
}

Keys AddressableManager::GetStaffSilentResName() {
  Keys labels;
  if (GameData::CurrLevel() > 1) labels.push_back(Package_Staff_Icon_FurnitureB);
  if (GameData::CurrLevel() > 2) labels.push_back(Package_Staff_Icon_Skin);
  return labels;
}

std::string AddressableManager::GetStaffHouseRes(int houseId) {
  // With style B, house 3 gives 装扮房间_house3_b.prefab, while house 4 gives 装扮房间_house4.prefab under
  // either style.
  const bool styleB = ABTestSetting::FurnitureStyle == FurnitureStyleGroup::B && houseId != kFarmHouse;
  return Concat(StaffGlobalData::ResPath().HouseTemplatePath, "/装扮房间_house", houseId,
                styleB ? "_b.prefab" : ".prefab");
}

// After a city's last level, the map shows that city until the player has moved on to the next one.
int AddressableManager::GetCurCityId() {
  const TableRows<新关卡表_Entity>& levels = NewConfig::data_Level().Level;
  const 新关卡表_Entity& today = levels.At(GameData::CurrLevelNo());
  const auto firstOfHouse = std::ranges::find_if(
      levels, [&](const auto& row) { return row.city == today.city && row.house == today.house; });
  // If row 11 is the first of house 1 in city 2 and the switch hasn't been made, the previous
  // level, 10, decides the city, so city 1 stays on show. Once IsSwitchMap returns true, row 11
  // itself counts.
  const bool opensCity = today.house == 1 && firstOfHouse->id == today.id && !GameData::IsSwitchMap();
  const int shown = opensCity ? GlobalData::GetPreviousLevel() : today.id;
  // On level 1 the previous level is 0, so values below 2 are answered with city 1 without reading
  // the table. A city number below 1 is raised to 1 as well.
  return shown < 2 ? 1 : std::max(levels.At(shown).city, 1);
}

std::string AddressableManager::GetLayoutRes(const 新关卡表_Entity& level) {
  // While a special order can be entered, its layout replaces that of any level passed in.
  if (!SpecLevelHandle::s_canEnter) return Concat(kLayoutFolder, "GD_", level.level_name, ".asset");
  return Concat(kLayoutFolder, "特殊关卡/", SpecLevelHandle::activityLevelConfigData().level_name, ".asset");
}

Keys AddressableManager::GetLevelRes(int levelNo, Keys resNameList) {
  const 新关卡表_Entity& level =
      NewConfig::data_Level().Level.At(levelNo == -1 ? GameData::CurrLevelNo() : levelNo);
  const 活动关卡表_Entity* special =
      SpecLevelHandle::s_canEnter ? &SpecLevelHandle::activityLevelConfigData() : nullptr;
  // ParseStep throws on an unknown name. That happens before addInGameOnce_ is set, so a failed
  // call doesn't use up the one chance to list the shared labels.
  const StepFacts& work = StepFacts::Of(ParseStep(special ? special->step : level.step));
  const std::string layout = GetLayoutRes(level);
  Log("levelConfigResName:", layout);

  Keys& keys = resNameList;
  AddAll(keys, {layout, Area("通用道具触发区域"), Prop("室外道具_垃圾桶"), OpenParams});
  AddAll(keys, work.files);
  GetRoleToolsRes(keys, work.tool);
  AddResName(keys, GlobalData::GetTemplatePath(GlobalData::tile_triangle));
  // The employee models are added from the level given by hr_unlock onwards: if it is 5, level 4
  // goes without them and level 5 has them.
  if (NewConfig::CommonValue("hr_unlock") <= GameData::CurrLevel()) {
    for (int i = 1; i <= kEmployeeModels; ++i)
      AddResName(keys, Concat(GlobalData::RoleModelPath, "雇员_", i, ".prefab"));
  }
  AddAll(keys, {Area("升级触发区域"), Area("雇佣触发区域"), Area("工具车获得触发区域"),
                Area("工具车触发区域_倒计时")});
  // These two labels also pass through AddHouseDependentRes below, but it skips them. Otherwise
  // leaving the level would release them, and the flag would keep them from being listed again.
  if (!addInGameOnce_) AddAll(keys, {GameAudio, GameLabel});
  addInGameOnce_ = true;
  AddHouseDependentRes(keys);
  return keys;
}

// Adds the files for the kind of work chosen in test mode, which may differ from the day's work.
Keys AddressableManager::GetTestLevelRes() {
  const StepFacts& work = StepFacts::Of(GlobalData::currentStepType);
  // GetLevelRes has already remembered the day's keys, so the later call of AddHouseDependentRes
  // adds only the extra files of the chosen work.
  Keys keys = GetLevelRes();
  AddAll(keys, work.files);
  GetRoleToolsRes(keys, work.tool);
  AddHouseDependentRes(keys);
  keys.insert(keys.begin(), DefaultLabel);
  return keys;
}

Keys AddressableManager::GetDynamicsRes() {
  Keys keys;
  const 新关卡表_Entity& today = NewConfig::data_Level().Level.At(GameData::CurrLevelNo());
  GetRoleToolsRes(keys, StepFacts::Of(ParseStep(today.step)).tool);
  AddHouseDependentRes(keys);
  if (MiniGameTask::IsMiniGameStep()) AddResName(keys, kColourGameLabel);
  return keys;
}

void AddressableManager::GetRoleToolsRes(Keys& resNameList, EToolsType toolType) {
  const std::string folder = GlobalData::GetRoleToolsPath(toolType);
  // A tool without a folder of its own gets the bare base path back from GetRoleToolsPath. Nothing
  // is added for it, and leaving here also avoids the table lookups.
  if (folder == GlobalData::RoleToolsModelPath) return;
  const std::string& icon = NewConfig::data_Tools().Tools.At(static_cast<int>(toolType)).icon;
  const int look = ConfData::GetRankByIdAndLevel(toolType) + 2;  // ranks begin at -1, models at 1
  AddResName(resNameList, FormatText("{0}{1}_lv{2}.prefab", folder, icon, look));
  // These three tools come with a second model, the bag, which takes the same level number as the
  // tool itself.
  if (toolType == EToolsType::吸尘器 || toolType == EToolsType::清洁器 ||
      toolType == EToolsType::泳池清洁器) {
    AddResName(resNameList, FormatText("{0}{1}_Bag_lv{2}.prefab", folder, icon, look));
  }
}

void AddressableManager::AddResName(Keys& list, std::string_view name) {
  if (!name.empty() && std::ranges::count(list, name) == 0) list.emplace_back(name);
}

void AddressableManager::AddHouseDependentRes(std::string_view key) {
  // Matches whole names only: a shared label is kept out here, but an address whose asset belongs
  // to such a label gets in and is sorted out on unloading.
  if (std::ranges::count(kSharedLabels, key) == 0) AddResName(m_curHouseDependentResName_, key);
}

void AddressableManager::AddHouseDependentRes(const Keys& keys) {
  for (const std::string& key : keys) AddHouseDependentRes(key);
}

void AddressableManager::UnloadHouseDependentRes() {
  // Taking the list out leaves the member empty, so the next level starts afresh and a second call
  // finds nothing to release.
  Keys keys = std::exchange(m_curHouseDependentResName_, {});
  for (const std::string& staying : engine::FindAddresses(kSharedLabels)) std::erase(keys, staying);
  Res::ReleaseRes(keys);
}
