#include "state/spec_level_handle.h"

#include "state/level_test_mode.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr int kIdOffset = 5000;
constexpr int kRepeatedRows = 5;  // past the table's end

const TableRows<活动关卡表_Entity>& Orders() { return NewConfig::data_activityLevel().activityLevel; }

}  // namespace

void SpecLevelHandle::Init() {
  s_addSeconds = 0;
  s_justNoThanks = false;
  const int level = StaffSaveData::SpecialOrderLevel();
  const int rows = Orders().size();
  s_specLevel = level <= rows ? level : rows - kRepeatedRows + 1 + (level - 1) % kRepeatedRows;

  if (*LevelTestMode::specLevel) {
    s_canEnter = true;
    s_specLevel = **LevelTestMode::specLevel;
  }
}

int SpecLevelHandle::s_specLevelNo() { return s_specLevel + kIdOffset; }
const 活动关卡表_Entity& SpecLevelHandle::activityLevelConfigData() { return Orders().At(s_specLevelNo()); }
const 活动关卡表_Entity* SpecLevelHandle::lastActivityLevelConfigData() {
  return Orders().Get(*s_lastSpecLevelNo);
}
