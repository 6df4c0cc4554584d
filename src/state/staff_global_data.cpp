/*
 * Gives the house code its resource folders. A StaffGlobalData that wakes sets them from its own
 * field; if none has, or that field is null, ResPath loads the shipped asset at first use.
 */
#include "state/staff_global_data.h"

#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"

namespace {

constexpr char kShippedFolders[] = "Assets/Greenhold/settings/StaffResPath_SO.asset";
PerRun<std::shared_ptr<StaffResPath_SO>> folders;

}  // namespace

void StaffResPath_SO::Describe(Type<StaffResPath_SO>& type) {
  type.Fields<&StaffResPath_SO::HouseTemplatePath, &StaffResPath_SO::FurnitureIconPath,
              &StaffResPath_SO::FurnitureBIconPath, &StaffResPath_SO::RoomIconPath,
              &StaffResPath_SO::RolePartPath, &StaffResPath_SO::RolePartPath2,
              &StaffResPath_SO::RolePartIconPath>();
}
DESCRIBED(StaffResPath_SO);

void StaffGlobalData::Describe(Type<StaffGlobalData>& type) { type.Fields<&StaffGlobalData::_resPath>(); }
DESCRIBED(StaffGlobalData);

void StaffGlobalData::OnWake() { folders = _resPath; }

const StaffResPath_SO& StaffGlobalData::ResPath() {
  if (!*folders) folders = engine::LoadNow<StaffResPath_SO>(kShippedFolders);
  // The result is a reference, so a failed load has to throw here. The next call tries to load
  // again.
  if (!*folders) throw std::runtime_error("the house's folders are not known");
  return **folders;
}
