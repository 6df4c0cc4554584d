#include "state/staff_global_data.h"

#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"

namespace {

constexpr char kShippedFolders[] = "Assets/Greenhold/settings/StaffResPath_SO.asset";
PerRun<std::shared_ptr<StaffResPath_SO>> folders;

}  // namespace

void StaffResPath_SO::Describe(Type<StaffResPath_SO>& type) {
  type.Field("HouseTemplatePath", &StaffResPath_SO::HouseTemplatePath);
  type.Field("FurnitureIconPath", &StaffResPath_SO::FurnitureIconPath);
  type.Field("FurnitureBIconPath", &StaffResPath_SO::FurnitureBIconPath);
  type.Field("RoomIconPath", &StaffResPath_SO::RoomIconPath);
  type.Field("RolePartPath", &StaffResPath_SO::RolePartPath);
  type.Field("RolePartPath2", &StaffResPath_SO::RolePartPath2);
  type.Field("RolePartIconPath", &StaffResPath_SO::RolePartIconPath);
}
DESCRIBED(StaffResPath_SO);

void StaffGlobalData::Describe(Type<StaffGlobalData>& type) {
  type.Field("_resPath", &StaffGlobalData::_resPath);
}
DESCRIBED(StaffGlobalData);

void StaffGlobalData::OnWake() { folders = _resPath; }

const StaffResPath_SO& StaffGlobalData::ResPath() {
  if (!*folders) folders = engine::LoadNow<StaffResPath_SO>(kShippedFolders);
  if (!*folders) throw std::runtime_error("the house's folders are not known");
  return **folders;
}
