#pragma once

#include "framework/engine_names.h"
#include "framework/vela/singleton.h"
#include "state/tables/enums.h"

struct 新关卡表_Entity;

// Lists the addresses and labels that each scene needs, and releases a level's own assets once the player has
// left it. Shared labels are only in the first list for the house or the map, and in the first for a level.
// Load every list you request, or they would be missing.
class AddressableManager : public SingleTemplate<AddressableManager> {
 public:
  using Keys = std::vector<std::string>;

  static constexpr char DefaultLabel[] = "default";
  static constexpr char WorldLabel[] = "world";
  static constexpr char WorldRoleToolsLabel[] = "worldRoleTools";
  static constexpr char WorldRoleSkinsLabel[] = "worldRoleSkins";
  static constexpr char GameLabel[] = "game";
  static constexpr char GameAudio[] = "audio";
  static constexpr char CutGrass[] = "CutGrass";
  static constexpr char OpenParams[] = "OpenParams";
  static constexpr char Package_Staff_Icon_Furniture[] = "Staff_Icon_Furniture";
  static constexpr char Package_Staff_Icon_FurnitureB[] = "Staff_Icon_FurnitureB";
  static constexpr char Package_Staff_Icon_Skin[] = "Staff_Icon_Skin";

  Keys GetMainSceneRes();
  Keys GetStaffRes();
  Keys GetMapRes();
  static Keys GetStaffSkinRes();
  static Keys GetStaffUsingSkinRes();
  static Keys GetStaffSilentResName();  // labels of icons to load in the background
  static std::string GetStaffHouseRes(int houseId);
  static int GetCurCityId();
  static std::string GetLayoutRes(const 新关卡表_Entity& level);  // a special order has its own layout

  // The next three remember their keys, so that UnloadHouseDependentRes can release them. Level -1 is the
  // current one.
  Keys GetLevelRes(int levelNo = -1, Keys resNameList = {});
  Keys GetTestLevelRes();
  Keys GetDynamicsRes();  // the day's tool at its current level, and the colour-mixing game if it is next

  static void GetRoleToolsRes(Keys& resNameList, EToolsType toolType);  // appends the tool's models
  static void AddResName(Keys& list, std::string_view name);            // ignores empty names and duplicates

  void AddHouseDependentRes(std::string_view key);
  void AddHouseDependentRes(const Keys& keys);
  void UnloadHouseDependentRes();

 private:
  bool addInGameOnce_ = false;
  bool addInWorldOnce_ = false;
  Keys m_curHouseDependentResName_;
};
