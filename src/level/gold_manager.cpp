#include "level/gold_manager.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/tessel/ui.h"
#include "interface/gold_effect.h"
#include "interface/view_game_ui.h"
#include "level_extras/game_global_buff_open_data.h"
#include "level_extras/spec_level_handle.h"
#include "state/game_data.h"
#include "state/new_config.h"
#include "state/saved_amount.h"

namespace {

constexpr float kThrowCountSeconds = 1;
constexpr float kQuickCountSeconds = 0.2f;

int Capped(int64_t gold) { return static_cast<int>(std::min<int64_t>(gold, INT32_MAX)); }

}  // namespace

DESCRIBED(GoldManager);

GoldManager* GoldManager::Init() {
  gameUI_ = UI::getView<View_GameUI>();
  const 新关卡表_Entity& level = **GameData::currentConfLevel;
  stepAmount_ = level.level_drop;
  stepGold_ = Capped(ParseAmount(level.drop));

  const float buff = GameGlobalBuffOpenData::multiBenifitMoney_multiplier;
  if (buff > 1) Log("主玩法金币Buff开启");
  if (SpecLevelHandle::s_canEnter) {
    const 活动关卡表_Entity& order = SpecLevelHandle::activityLevelConfigData();
    stepAmount_ = order.level_drop;
    stepGold_ = Capped(int64_t{stepGold_} * order.drop_by_day);
    Log("特殊关卡 关卡总掉落:", stepAmount_);
  } else if (buff > 1) {
    stepGold_ = ToInt(buff * static_cast<float>(stepGold_));
  }

  levelGetGold = 0;
  currAmount = 0;
  gameUI_->UpdateGold(0, 0);
  return this;
}

GoldManager* GoldManager::SetStepAmount(int value) {
  stepAmount_ = value;
  return this;
}

void GoldManager::EarnGoldByDrop(int count) {
  if (count == 0) return;
  currAmount += count;
  Earn(GoldFor(currAmount), kThrowCountSeconds);
}

// Some steps call this in every frame.
void GoldManager::EarnGoldByPaint(float fraction) {
  const int total = ToInt(static_cast<float>(stepGold_) * fraction);
  if (total != levelGetGold) Earn(total, kQuickCountSeconds);
}

void GoldManager::EarnGoldByPut(int countSoFar, int step) {
  if (countSoFar == currAmount || (countSoFar - currAmount < step && countSoFar < stepAmount_)) return;
  currAmount = countSoFar;
  Earn(GoldFor(currAmount), kQuickCountSeconds);
}

// Always from the totals, so that rounding never adds up.
int GoldManager::GoldFor(int amount) {
  if (stepAmount_ != 0) return Capped(int64_t{stepGold_} * amount / stepAmount_);
  if (!std::exchange(toldOfNoGoods_, true)) Error("The step has no goods, so it pays no gold.");
  return 0;
}

void GoldManager::Earn(int total, float countSeconds) {
  levelGetGold = total;
  gameUI_->UpdateGold(total, countSeconds);
  GoldEffect::Create(gameUI_->gold->Object(), {});
}

bool GoldManager::CanEmploy(uint64_t price) const { return GameData::CurrGold() >= price; }

void GoldManager::Consume(uint64_t price) {
  GameData::GoldConsume(price);
  gameUI_->UpdateGold(GameData::CurrGold(), kQuickCountSeconds);
}
