/*
 * Animates the displayed gold, coins, coupons and diamonds towards their targets. A change first
 * moves the target, then a tween on the text counts the shown number towards it, and queued
 * callbacks run when the count ends. Gold, coins and coupons share Counter, with unsigned amounts
 * and a debt for early spending; diamonds use an int and a tween of their own. The targets are
 * static members of CurrencyTools, and Init loads them from the save before changes are counted.
 * Only RefreshLocalData and EarnAtWork write to the save.
 */
#include "views/currency_tools.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/interface/text.h"
#include "engine/routines/tween.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/format.h"
#include "state/save/game_data.h"
#include "state/save/saved_amount.h"

namespace {

using engine::Text;
using engine::Tween;
using Callback = CurrencyTools::Callback;

constexpr float kCountSeconds = 0.5f;
constexpr uint64_t kMinCounted = 6;  // smaller differences are shown at once
constexpr float kDiamondCountSeconds = 1;
constexpr int kMinDiamondsCounted = 5;

// The display of gold, coins or coupons.
struct Counter {
  // Refers to the static target in CurrencyTools, so a change made there directly is seen here
  // too.
  uint64_t& target;
  uint64_t shown = 0;
  // The player can spend a gain while its icons are still flying to the counter. That amount is kept here,
  // and deducted when the gain arrives.
  uint64_t owed = 0;
  float speed = 0;      // per second
  float stepTimer = 0;  // seconds since `shown` last changed
};

struct Model {
  Counter gold{*CurrencyTools::targetGoldCount};
  Counter coins{*CurrencyTools::targetCoinsCount};
  Counter adCoupons{*CurrencyTools::targetAdCouponCount};
  int currentDiamondCount = 0;
  std::vector<Callback> goldActionList;
  std::vector<Callback> diamondActionList;
};
PerRun<Model> model;

template <class Number>
void Write(Text* text, Number amount) {
  if (text) text->SetText(Format::numToKMB(amount));
}

void RunAll(std::vector<Callback>& queue) {
  // The queue is emptied before the callbacks run. One that queues another callback therefore
  // doesn't disturb this loop, and the new one waits for the next run.
  for (const Callback& callback : std::exchange(queue, {})) callback();
}

void Reset(Counter& counter, uint64_t amount) {
  counter.target = counter.shown = amount;
  counter.owed = 0;
}

void Settle(Counter& counter, Text* text) {
  counter.shown = counter.target;
  Write(text, counter.shown);
}

uint64_t Gap(const Counter& counter) {
  // The amounts are unsigned, so the smaller is subtracted from the larger to avoid wrapping.
  return std::max(counter.target, counter.shown) - std::min(counter.target, counter.shown);
}

void Step(Counter& counter, Text* text) {
  const uint64_t gap = Gap(counter);
  if (gap == 0) return;
  counter.stepTimer += Time::FrameSeconds();
  // Fractions are cut off, so a slow counter waits until a whole unit is due. With a gap of 10 the
  // speed is 20 per second: after 0.04 s the step is 0 and the timer goes on, after 0.06 s it is
  // 1.
  const uint64_t step = std::min(CurrencyTools::ToCount(counter.stepTimer * counter.speed), gap);
  if (step == 0) return;
  counter.shown = counter.target > counter.shown ? counter.shown + step : counter.shown - step;
  counter.stepTimer = 0;
  Write(text, counter.shown);
}

// A gain pays off the debt first, and a loss beyond the target becomes debt. With a target of 100,
// spending 150 leaves target 0 and owed 50; a gain of 80 then clears the debt and leaves target
// 30. Growth stops at the largest uint64_t.
void MoveTarget(Counter& counter, uint64_t count, bool isAdd) {
  uint64_t& shrinks = isAdd ? counter.owed : counter.target;
  uint64_t& grows = isAdd ? counter.target : counter.owed;
  const uint64_t covered = std::min(count, shrinks);
  shrinks -= covered;
  grows += std::min(count - covered, std::numeric_limits<uint64_t>::max() - grows);
}

void Count(Counter& counter, Text* text, uint64_t count, bool isAdd, Callback callback) {
  MoveTarget(counter, count, isAdd);
  // Coins and coupons use this queue as well as gold.
  if (callback) model->goldActionList.push_back(std::move(callback));
  const uint64_t gap = Gap(counter);
  if (gap == 0 || !text) return Settle(counter, text);

  engine::KillTweens(text);
  counter.speed = static_cast<float>(gap) / kCountSeconds;
  counter.stepTimer = 0;
  // A gap of 5 is shown at once, a gap of 6 takes half a second. The steps lose fractions, so
  // Settle sets the exact target at the end.
  Tween::Timer(text, gap < kMinCounted ? 0 : kCountSeconds)
      .OnStep([&counter, text] { Step(counter, text); })
      .OnComplete([&counter, text] {
        Settle(counter, text);
        RunAll(model->goldActionList);
      });
}

}  // namespace

uint64_t CurrencyTools::ToCount(float amount) {
  // Casting a float of 2^64 or more to uint64_t is undefined, hence the check. Negative numbers
  // and NaN give 0.
  if (amount >= 0x1p64f) return std::numeric_limits<uint64_t>::max();
  return amount > 0 ? static_cast<uint64_t>(amount) : 0;
}

void CurrencyTools::Init() {
  Reset(model->gold, GameData::CurrGold());
  Reset(model->coins, Msg_StaffToGreenhold::CurrCoins());
  Reset(model->adCoupons, GameData::CurrAdCoupon());
  model->currentDiamondCount = targetDiamondCount = GameData::CurrDiamond();
}

void CurrencyTools::RefreshLocalData() {
  const uint64_t coins = Msg_StaffToGreenhold::CurrCoins();
  // Passes on the difference between save and target, with the branch keeping the unsigned
  // subtraction from wrapping. A save of 40 and a target of 55 give an increase of 15.
  if (coins < *targetCoinsCount) {
    Msg_StaffToGreenhold::CoinsIncreaseIgnoreUI(*targetCoinsCount - coins);
  } else {
    Msg_StaffToGreenhold::CoinsConsumeIgnoreUI(coins - *targetCoinsCount);
  }

  const int diamonds = GameData::CurrDiamond();
  if (diamonds < *targetDiamondCount) {
    GameData::DiamondIncrease(*targetDiamondCount - diamonds);
  } else {
    GameData::DiamondConsume(diamonds - *targetDiamondCount);
  }
}

void CurrencyTools::EarnAtWork(ECurrencyType currency, int count) {
  if (currency == ECurrencyType::Diamond) {
    GameData::DiamondIncrease(count);
    // The target moves along with the save; otherwise RefreshLocalData would take the earning
    // back. The shown number stays until the next refresh.
    targetDiamondCount = AddWithinRange(*targetDiamondCount, count);
  } else if (currency == ECurrencyType::Coins) {
    Msg_StaffToGreenhold::CoinsIncreaseIgnoreUI(count);
    *targetCoinsCount += count;
  }
}

void CurrencyTools::RefreshGold(Text* text) { Settle(model->gold, text); }

void CurrencyTools::RefreshGold(Text* text, uint64_t count, bool isAdd, Callback callback) {
  Count(model->gold, text, count, isAdd, std::move(callback));
  EventSystem::goEvent("On_Refresh_Money");
}

void CurrencyTools::RefreshGold(Text* text, uint64_t count, Callback callback) {
  // Expects the amount before the multiplier. Use RefreshGoldNoMultiplier for a final amount.
  RefreshGold(text, count * GameData::incomeMultiplierProp, /*isAdd=*/true, std::move(callback));
}

void CurrencyTools::RefreshGoldNoMultiplier(Text* text, uint64_t count, Callback callback) {
  RefreshGold(text, count, /*isAdd=*/true, std::move(callback));
}

void CurrencyTools::UpdateGold(Text* text, uint64_t amount) {
  // Unlike RefreshGold, this replaces the target and cancels any debt.
  Reset(model->gold, amount);
  Write(text, amount);
}

void CurrencyTools::RefreshDiamond(Text* text) {
  model->currentDiamondCount = *targetDiamondCount;
  Write(text, model->currentDiamondCount);
}

void CurrencyTools::RefreshDiamond(Text* text, int count, Callback callback) {
  if (callback) model->diamondActionList.push_back(std::move(callback));
  // Adding as double can't overflow, unlike adding two ints.
  targetDiamondCount = ToInt(static_cast<double>(*targetDiamondCount) + count);
  if (!text) return RefreshDiamond(text);

  engine::KillTweens(text);
  // Depends on this change alone and not on the remaining gap: 4 or -4 jumps, 5 or -5 counts for a
  // second.
  const bool jumps = count > -kMinDiamondsCounted && count < kMinDiamondsCounted;
  const auto show = [text](int amount) {
    model->currentDiamondCount = amount;
    Write(text, amount);
  };
  // Starts from the number now shown, so a change during a count continues from there.
  Tween::Int(
      text, [] { return model->currentDiamondCount; }, show, *targetDiamondCount,
      jumps ? 0 : kDiamondCountSeconds)
      .OnComplete([text] {
        RefreshDiamond(text);
        RunAll(model->diamondActionList);
      });
}

void CurrencyTools::RefreshCoins(Text* text) { Settle(model->coins, text); }

void CurrencyTools::RefreshCoins(Text* text, uint64_t count, bool isAdd, Callback callback) {
  Count(model->coins, text, count, isAdd, std::move(callback));
  EventSystem::goEvent("On_Refresh_Coin");
}

void CurrencyTools::RefreshCoins(Text* text, uint64_t count, Callback callback) {
  RefreshCoins(text, count * GameData::incomeMultiplierProp, /*isAdd=*/true, std::move(callback));
}

void CurrencyTools::RefreshAdCoupon(Text* text) { Settle(model->adCoupons, text); }

void CurrencyTools::RefreshAdCoupon(Text* text, uint64_t count, bool isAdd, Callback callback) {
  Count(model->adCoupons, text, count, isAdd, std::move(callback));
}

void CurrencyTools::RefreshAdCoupon(Text* text, uint64_t count, Callback callback) {
  RefreshAdCoupon(text, count * GameData::incomeMultiplierProp, /*isAdd=*/true, std::move(callback));
}
