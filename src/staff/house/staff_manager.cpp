#include "staff/house/staff_manager.h"

#include "engine/assets/describe.h"
#include "staff/house/staff_save_data.h"
#include "state/version.h"

DESCRIBED(StaffManager);

void StaffManager::Init() {
  StaffSaveData::InitFurniture();
  Version::ResetUpdateVersion();
}
