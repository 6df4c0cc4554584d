/*
 * Turns work done in a step into today's pay. Init fixes the step's gold and number of goods; the
 * EarnGold methods then work out a new total, and Earn stores it and shows it. Nothing is added to
 * the saved gold here: levelGetGold is only a count until the result view pays it. Init must run
 * before SetStepAmount, because it overwrites the amount.
 */
#include "level/gold_manager.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "level/level_goods.h"
#include "level/views/view_game_ui.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"
#include "state/spec_level_handle.h"
#include "state/tables/game_global_buff_open_data.h"
#include "state/tables/new_config.h"
#include "views/gold_effect.h"

namespace {

constexpr float kThrowCountSeconds = 1;
constexpr float kQuickCountSeconds = 0.2f;

int Capped(int64_t gold) { return static_cast<int>(std::min<int64_t>(gold, INT32_MAX)); }

}  // namespace

DESCRIBED(GoldManager);

GoldManager* GoldManager::Init() {
  gameUI_ = UI::getView<View_GameUI>();
  const 新关卡表_Entity& level = **GameData::currentConfLevel;
  _stepAmount = LevelGoods();
  _stepGold = Capped(ParseAmount(level.drop));

  const float buff = GameGlobalBuffOpenData::multiBenifitMoney_multiplier;
  if (buff > 1) Log("主玩法金币Buff开启");
  if (SpecLevelHandle::s_canEnter) {
    const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
    // Multiplied in 64 bits and then capped, so a large product stops at INT32_MAX instead of
    // overflowing. The gold buff isn't applied to special orders.
    _stepGold = Capped(int64_t{_stepGold} * order.drop_by_day);
    Log("特殊关卡 关卡总掉落:", _stepAmount);
  } else if (buff > 1) {
    _stepGold = ToInt(buff * static_cast<float>(_stepGold));
  }

  levelGetGold = 0;
  currAmount = 0;
  gameUI_->UpdateGold(0, /*time=*/0, /*isTodaysPay=*/true);
  return this;
}

GoldManager* GoldManager::SetStepAmount(int value) {
  _stepAmount = value;
  return this;
}

void GoldManager::EarnGoldByDrop(int count) {
  if (count == 0) return;
  currAmount += count;
  Earn(GoldFor(currAmount), kThrowCountSeconds);
}

// Does nothing if the total hasn't changed, because some steps call this every frame.
void GoldManager::EarnGoldByPaint(float fraction) {
  const int total = ToInt(static_cast<float>(_stepGold) * fraction);
  if (total != levelGetGold) Earn(total, kQuickCountSeconds);
}

void GoldManager::EarnGoldByPut(int countSoFar, int step) {
  // Waits until `step` more goods have arrived, except at the end. With 12 goods and a step of 5,
  // it pays at 5, 10 and 12.
  if (countSoFar == currAmount || (countSoFar - currAmount < step && countSoFar < _stepAmount)) return;
  currAmount = countSoFar;
  Earn(GoldFor(currAmount), kQuickCountSeconds);
}

// Always calculated from the totals, so that rounding errors never add up.
int GoldManager::GoldFor(int amount) {
  // With 100 gold for 3 goods the totals are 33, 66 and 100, so the last one reaches the full sum.
  // Adding 33 three times would stop at 99.
  if (_stepAmount != 0) return Capped(int64_t{_stepGold} * amount / _stepAmount);
  if (!toldOfNoGoods_) Error("The step has no goods, so it pays no gold.");
  toldOfNoGoods_ = true;
  return 0;
}

void GoldManager::Earn(int total, float countSeconds) {
  // Replaces the total and doesn't add to it, so callers pass the whole pay so far.
  levelGetGold = total;
  gameUI_->UpdateGold(total, countSeconds, /*isTodaysPay=*/true);
  GoldEffect::Create(gameUI_->gold->Object(), {});
}

bool GoldManager::CanEmploy(uint64_t price) const { return GameData::CurrGold() >= price; }

void GoldManager::Consume(uint64_t price) {
  GameData::GoldConsume(price);
  gameUI_->UpdateGold(GameData::CurrGold(), kQuickCountSeconds);
}
