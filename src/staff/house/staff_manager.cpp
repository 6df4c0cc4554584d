#include "staff/house/staff_manager.h"

#include "engine/assets/describe.h"
#include "staff/house/staff_save_data.h"
#include "state/version.h"

void StaffManager::Describe(Type<StaffManager>& type) { type.Field("TempLayer", &StaffManager::TempLayer); }
DESCRIBED(StaffManager);

void StaffManager::OnWake() { SingletonBehaviour::OnWake(); }

void StaffManager::OnFrame() {}

void StaffManager::Init() {
  StaffSaveData::InitFurniture();
  Version::ResetUpdateVersion();
}
