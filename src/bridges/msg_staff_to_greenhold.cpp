/*
 * Passes calls from the level game on to the house's save data, tasks and equipment, and keeps no
 * state of its own. Coins exist twice, as an amount in the save and as a display in the currency
 * bar. CoinsConsume brings both up to date, first the save and then the bar.
 */
#include "bridges/msg_staff_to_greenhold.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/storage/saves.h"
#include "state/save/equipment_manager.h"
#include "state/save/staff_save_data.h"
#include "state/save/staff_task_data.h"
#include "views/gold_effect_new.h"

using enum StaffTaskTypeEnum;

const std::vector<int>& Msg_StaffToGreenhold::RoleFriends() { return StaffSaveData::RoleFriends(); }

void Msg_StaffToGreenhold::TestSaveData(const std::vector<int>& friends) {
  StaffSaveData::File().Set(StaffConst::Key_Staff_Role_Friends, friends);
}

RoleSkinData Msg_StaffToGreenhold::GetRoleSkinDataById(int roleId) {
  return EquipmentManager::Instance()->GetRoleSkinData(roleId);
}

uint64_t Msg_StaffToGreenhold::CurrCoins() { return StaffSaveData::CurrCoins(); }

bool Msg_StaffToGreenhold::CoinsConsume(uint64_t value) {
  // The save decides: if it refuses the payment, the bar must not change either, or it would show
  // too few coins.
  if (!StaffSaveData::CoinsConsume(value)) return false;
  CoinsConsumeIgnoreData(value);
  return true;
}

void Msg_StaffToGreenhold::CoinsConsumeIgnoreData(uint64_t value) {
  Msg_GreenholdToStaff::RefreshCoin(value, /*isAdd=*/false);
}

void Msg_StaffToGreenhold::CoinsIncreaseIgnoreData(uint64_t value) {
  // An amount of 0 creates no effect.
  if (value != 0) GoldEffectNew::Create(ECurrencyType::Coins, value);
}

void Msg_StaffToGreenhold::CoinsIncreaseIgnoreUI(uint64_t value) { StaffSaveData::CoinsIncrease(value); }
// Drops the result. A caller that must know whether the payment succeeded needs CoinsConsume.
void Msg_StaffToGreenhold::CoinsConsumeIgnoreUI(uint64_t value) { StaffSaveData::CoinsConsume(value); }
bool Msg_StaffToGreenhold::CoinsIsEnough(uint64_t value) { return StaffSaveData::CoinsEnough(value); }
bool Msg_StaffToGreenhold::IsHavingCoins() { return StaffSaveData::IsHavingCoins(); }

void Msg_StaffToGreenhold::WorkDayTaskAddAmount(int count) { StaffTaskData::TryAddAmount(工作天数, count); }
void Msg_StaffToGreenhold::DoneChallengeTaskAddAmount(int count) {
  StaffTaskData::TryAddAmount(完成局内挑战次数, count);
}
void Msg_StaffToGreenhold::UsedSkillBuffTaskAddAmount(int count) {
  StaffTaskData::TryAddAmount(使用技能道具次数, count);
}
void Msg_StaffToGreenhold::RefreshCurrency() { StaffTaskData::TryAddAmount(购买新房屋, 0); }
