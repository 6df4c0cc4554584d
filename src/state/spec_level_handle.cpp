/*
 * Chooses the next special order and keeps its timing in the staff save file. Init turns the saved
 * level, which may exceed the table, into a row number, and the config lookups add kIdOffset to
 * reach the row's id. The last result lives only in memory, until ForgetResult clears it.
 */
#include "state/spec_level_handle.h"

#include "engine/storage/saves.h"
#include "state/level_test_mode.h"
#include "state/save/saved_time.h"
#include "state/save/staff_const.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {

constexpr char kLogos[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ImageGameplayTips/ActivityLogo_";
constexpr int kIdOffset = 5000;
constexpr int kRepeatedRows = 5;  // after the table's end, its last rows repeat

const TableRows<活动关卡表_Entity>& Orders() { return NewConfig::data_activityLevel().activityLevel; }

}  // namespace

void SpecLevelHandle::Init() {
  s_justNoThanks = false;
  const int level = StaffSaveData::SpecialOrderLevel();
  const int rows = Orders().size();
  // With 20 rows, level 20 uses row 20, levels 21 to 25 use rows 16 to 20, and level 26 uses row
  // 16 again. The table needs at least kRepeatedRows rows for this.
  s_specLevel = level <= rows ? level : rows - kRepeatedRows + 1 + (level - 1) % kRepeatedRows;

  // Comes last, so that the test level replaces the row chosen from the save.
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

std::array<SpecLevelHandle::Gift, SpecLevelHandle::kGiftCount> SpecLevelHandle::GiftsOf(
    const 活动关卡表_Entity& order) {
  return {{{order.gift_1, order.gift_1_num, order.gift_1_progress},
           {order.gift_2, order.gift_2_num, order.gift_2_progress},
           {order.gift_3, order.gift_3_num, order.gift_3_progress}}};
}

void SpecLevelHandle::ForgetResult() {
  // No row has the id -1, so lastActivityLevelConfigData returns null from here on.
  s_lastSpecLevelNo = -1;
  s_lastSpecRewordCount = -1;
  s_rewardMoney = 0;
}

double SpecLevelHandle::SecondsSinceLastOrder() {
  return static_cast<double>(
      SavedTime::SecondsSince(StaffSaveData::File(), StaffConst::Key_Staff_Special_Order_LastRefresh_Time));
}

void SpecLevelHandle::SaveLastOrderTime(int secondsAgo) {
  // Stored as text, in UTC seconds. A positive secondsAgo makes the wait look partly over: with
  // 60, SecondsSinceLastOrder starts at about 60.
  StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_LastRefresh_Time,
                            std::to_string(Time::UtcSeconds() - secondsAgo));
}

int SpecLevelHandle::s_addSeconds() {
  return StaffSaveData::File().Get(StaffConst::Key_Staff_Special_Order_AddSeconds, 0);
}

void SpecLevelHandle::SaveAddSeconds(int seconds) {
  StaffSaveData::File().Set(StaffConst::Key_Staff_Special_Order_AddSeconds, seconds);
}

SpecLevelHandle::Logo SpecLevelHandle::LogoOf(std::string_view levelName) {
  // Only the last digit counts: "dino_3" has logo 5003.
  const int number = kIdOffset + (levelName.empty() ? 0 : levelName.back() - '0');
  return {Concat(kLogos, number, ".png"), Concat(kLogos, "bg_", number, ".png")};
}
