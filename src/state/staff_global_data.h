#pragma once

#include "framework/engine_names.h"

// The folders of the house's models and icons, without a closing slash.
struct StaffResPath_SO : engine::Asset {
  std::string HouseTemplatePath;
  std::string FurnitureIconPath;
  std::string FurnitureBIconPath;
  std::string RoomIconPath;
  std::string RolePartPath;
  std::string RolePartPath2;  // the halves of suits
  std::string RolePartIconPath;

  static void Describe(Type<StaffResPath_SO>& type);
};

class StaffGlobalData : public Component {
 public:
  std::shared_ptr<StaffResPath_SO> _resPath;

  // The scene's once it has woken. The loading scene asks earlier than that, and gets the shipped file.
  static const StaffResPath_SO& ResPath();

  static void Describe(Type<StaffGlobalData>& type);
  void OnWake() override;
};
