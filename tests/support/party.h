#pragma once

#include "engine/storage/saves.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"

// Writes the whole party into the save: the friend and the three dogs. Also creates SceneCommon.
inline void BringCompanions() {
  engine::Saves::Player().Set("petList", std::vector{101, 102, 103});
  SceneCommon::Init();
  StaffSaveData::UnlockRoleFriends(1);
}
