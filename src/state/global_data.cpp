/*
 * Keeps track of where the player is in the table of cities, houses and steps, and turns short
 * names into asset addresses. SetGlobalData derives the current values from a level's row, and
 * InitPreviousData saves them as the previous ones, from which the map animates progress. Init
 * prepares the save data that InitLevelData then reads. GetFirstLevelId and GetTotalLevelCount
 * look only at current_city, so they need InitLevelData to have run.
 */
#include "state/global_data.h"

#include <map>

#include "engine/assets/template.h"
#include "engine/graphics/material.h"
#include "framework/res_name.h"
#include "framework/tessel/res.h"
#include "state/save/game_data.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "state/save/version.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kCurrencyIconFolder[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/";

// Maps short names to addresses. The extension isn't part of the key, because every short name exists with
// one extension only.
using PathCache = std::map<std::string, std::string, std::less<>>;
PerRun<PathCache> resTemplateDic;
PerRun<PathCache> resMaterialDic;

const std::string& FindPath(PathCache& cache, std::string_view name, std::string_view extension) {
  auto known = cache.find(name);
  // The search runs only the first time a name is asked for. References handed out stay valid when
  // more names are added, because a std::map doesn't move its entries.
  if (known == cache.end()) known = cache.emplace(name, ResName::Find(name, extension)).first;
  return known->second;
}

const TableRows<新关卡表_Entity>& Levels() { return NewConfig::data_Level().Level; }

struct WorldPlace {
  int city = 0;
  int house = 0;
  int stepIndex = 0;
  int stepCount = 0;
  int houseCount = 0;
};

WorldPlace PlaceOf(int levelNo) {
  const 新关卡表_Entity& level = Levels().At(levelNo);
  WorldPlace place{.city = level.city, .house = level.house};
  for (const 新关卡表_Entity& row : Levels()) {
    if (row.city != level.city) continue;
    place.houseCount = std::max(place.houseCount, row.house);
    // The counter grows row by row. If the level is the second of three rows for its house,
    // stepIndex is set to 2 when that row is reached, and stepCount ends at 3.
    if (row.house == level.house) ++place.stepCount;
    if (&row == &level) place.stepIndex = place.stepCount;
  }
  return place;
}

bool IsFeatureOn(std::string_view key) {
  return NewConfig::data_Controller().Controller.AtKey(key).value == 1;
}

std::string_view ToolFolder(EToolsType tool) {
  switch (tool) {
    case EToolsType::锤子:
      return "砸家具_锤子/";
    case EToolsType::铲子:
      return "铲地板_铲子/";
    case EToolsType::吸尘器:
      return "吸垃圾_吸尘器/";
    case EToolsType::水泥桶:
      return "倒水泥_桶/";
    case EToolsType::清洁器:
      return "擦地板_拖把/";
    case EToolsType::泳池清洁器:
      return "清洁泳池_拖把/";
    default:
      // The caller then gets just the base folder, which AddressableManager takes as the sign that
      // there are no models to load.
      return "";
  }
}

}  // namespace

void GlobalData::Init() {
  GameData::InitData();
  MiniGameTask::Init();
  StaffSaveData::InitData();
  Version::Init();
}

void GlobalData::InitLevelData() {
  const int levelNo = GameData::CurrLevelNo();
  GameData::currentConfLevel = &Levels().At(levelNo);
  SpecLevelHandle::Init();
  // This must run before SetGlobalData, which overwrites the current values that are copied here.
  InitPreviousData();
  SetGlobalData(levelNo);
  if (IsMapEnd) {
    RelivePreData();  // the map still shows the finished city
  } else if (levelNo != 1 && !isFromGameScene) {
    InitPreviousData();  // no level has ended since the launch, so the map animates no progress
  }
}

void GlobalData::InitPreviousData() {
  previous_level = *current_level;
  previous_step_index = *current_step_index;
  previous_house = *current_house;
  previous_city = *current_city;
  previous_totalHouseCount = *totalHouseCount;
}

void GlobalData::SetGlobalData(int level) {
  const WorldPlace place = PlaceOf(level);
  current_level = level;
  current_city = place.city;
  current_house = place.house;
  current_step_index = place.stepIndex;
  totalStepCount = place.stepCount;
  totalHouseCount = place.houseCount;
  // True on the first step of a city's first house, until the switch to the new city has been
  // made.
  IsMapEnd = place.house == 1 && place.stepIndex == 1 && !GameData::IsSwitchMap();
}

void GlobalData::RelivePreData() {
  const int level = GetPreviousLevel();
  // On level 1 there is no previous level: GetPreviousLevel returns 0, and the values copied by
  // InitPreviousData stay.
  if (level <= 0) return;
  const WorldPlace place = PlaceOf(level);
  previous_level = level;
  previous_city = place.city;
  previous_house = place.house;
  previous_step_index = place.stepIndex;
  previous_totalHouseCount = place.houseCount;
}

int GlobalData::GetLevelNo(int level) {
  const int last = Levels().size();
  if (level <= last) return level;
  // Past the last row, levels repeat from circulate_level on. With 100 rows and a value of 41,
  // level 101 gives row 41, level 160 gives row 100 and level 161 gives row 41 again. The limit to
  // the last row keeps the divisor from falling below 1.
  const int first = std::min(ToInt(NewConfig::CommonValue("circulate_level")), last);
  return first + (level - last - 1) % (last - first + 1);
}

// Subtracts before wrapping, so in the repeated part the last row comes before the first: with 100
// rows repeating from 41, level 161 leads to row 100, not 40.
int GlobalData::GetPreviousLevel() { return GetLevelNo(GameData::CurrLevel() - 1); }

const 新关卡表_Entity* GlobalData::GetFirstLevelId(int house) {
  for (const 新关卡表_Entity& row : Levels()) {
    if (row.house == house && row.city == current_city) return &row;
  }
  return nullptr;
}

int GlobalData::GetTotalLevelCount(int house) {
  return std::ranges::count_if(
      Levels(), [&](const auto& row) { return row.house == house && row.city == current_city; });
}

bool GlobalData::IsFirstPlayStep(int lv) {
  // Once the player is beyond circulate_level, no step counts as new. At exactly that level the
  // table is still searched.
  if (NewConfig::CommonValue("circulate_level") < GameData::CurrLevel()) return false;
  if (GameData::CurrLevel() == 1) return true;
  const std::string& step = Levels().At(lv).step;
  return std::ranges::none_of(Levels(), [&](const auto& row) { return row.id < lv && row.step == step; });
}

int GlobalData::GetSwimmingPoolLevelId(std::string_view house_name) {
  // Rows hold the step as text, so the enum value is turned into its name for comparing. A result
  // of -1 means that the house has no such row.
  const std::string pool = EnumName(EnumGameStepType::清洁泳池);
  for (const 新关卡表_Entity& row : Levels()) {
    if (row.house_name == house_name && row.step == pool) return row.id;
  }
  return -1;
}

bool GlobalData::OpenSkin() { return IsFeatureOn("Skin"); }
bool GlobalData::OpenMiniGame() { return IsFeatureOn("MiniGame"); }
bool GlobalData::OpenRoleTools() { return IsFeatureOn("RoleTools"); }
bool GlobalData::OpenOfflineEarnings() { return IsFeatureOn("OfflineEarnings"); }

std::string GlobalData::GetRoleToolsPath(EToolsType toolType) {
  return Concat(RoleToolsModelPath, ToolFolder(toolType));
}

std::string GlobalData::GetCurrencyIconPath(ECurrencyType currencyType) {
  switch (currencyType) {
    case ECurrencyType::Gold:
      return Concat(kCurrencyIconFolder, "IconMoney.png");
    case ECurrencyType::Coins:
      return Concat(kCurrencyIconFolder, "icon_coin.png");
    case ECurrencyType::Diamond:
      return Concat(kCurrencyIconFolder, "icon_diamond.png");
    default:
      return "";
  }
}

const std::string& GlobalData::GetResPathFromResName(std::string_view name, std::string_view extension) {
  return FindPath(resTemplateDic, name, extension);
}

const std::string& GlobalData::GetTemplatePath(std::string_view name) {
  return GetResPathFromResName(name, "prefab");
}

std::shared_ptr<Template> GlobalData::GetTemplate(std::string_view name) {
  return Res::getRes<Template>(GetTemplatePath(name));
}

std::shared_ptr<engine::Material> GlobalData::GetMaterial(std::string_view name) {
  return Res::getRes<engine::Material>(FindPath(resMaterialDic, name, "mat"));
}
