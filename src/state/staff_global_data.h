#pragma once

#include "framework/engine_names.h"

// The folders of the house's models and icons, without a trailing slash.
struct StaffResPath_SO : engine::Asset {
  std::string HouseTemplatePath = "Assets/Arts/房间装扮";
  std::string FurnitureIconPath = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemFurniture";
  std::string FurnitureBIconPath = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemFurniture_B";
  std::string RoomIconPath = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemTarget";
  std::string RolePartPath = "Assets/Arts/装扮皮肤功能/prefabs/部件";
  std::string RolePartPath2 = "Assets/Arts/装扮皮肤功能/prefabs/部件/上下装";  // the halves of suits
  std::string RolePartIconPath = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemSkin";

  static void Describe(Type<StaffResPath_SO>& type);
};

class StaffGlobalData : public Component {
 public:
  std::shared_ptr<StaffResPath_SO> _resPath;

  // Returns the scene's own paths once this component has woken. Before that, for example in the loading
  // scene, returns the paths of the shipped file.
  static const StaffResPath_SO& ResPath();

  static void Describe(Type<StaffGlobalData>& type);
  void OnWake() override;
};
