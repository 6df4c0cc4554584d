#pragma once

#include <cstdint>
#include <functional>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Text;
}

// The amounts that the currency counters show and count towards. This isn't the player's balance: callers
// change GameData as well.
class CurrencyTools {
 public:
  // Called when the counter reaches its new amount. But gold, coins and coupons share one queue: when one of
  // these three counters gets there, the callbacks of all three are called. If there is nothing to count, the
  // callback isn't called until one of them has counted again.
  using Callback = std::function<void()>;

  static inline PerRun<uint64_t> targetGoldCount;
  static inline PerRun<int> targetDiamondCount;
  static inline PerRun<uint64_t> targetCoinsCount;
  static inline PerRun<uint64_t> targetAdCouponCount;

  static void Init();              // reads all four amounts from the save
  static void RefreshLocalData();  // saves targetCoinsCount and targetDiamondCount

  // Adds coins or diamonds (or takes diamonds, if `count` is negative) in both the save and the counter, so
  // that RefreshLocalData keeps them. Other currencies don't need this.
  static void EarnAtWork(ECurrencyType currency, int count);

  static uint64_t ToCount(float amount);  // truncates; 0 for negative amounts and NaN

  // Whether the player can afford `amount`. Nothing is taken.
  static bool GoldConsume(uint64_t amount) { return *targetGoldCount >= amount; }
  static bool DiamondConsume(int amount) { return *targetDiamondCount >= amount; }
  static bool CoinsConsume(uint64_t amount) { return *targetCoinsCount >= amount; }

  // Called with only a text, these show the target at once. Those that take `isAdd` count up or down by
  // `count`; the others count up by `count` times the income multiplier. Counting gold sends
  // "On_Refresh_Money", coins "On_Refresh_Coin".
  static void RefreshGold(engine::Text* text);
  static void RefreshGold(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshGold(engine::Text* text, uint64_t count, Callback callback = {});
  static void RefreshGoldNoMultiplier(engine::Text* text, uint64_t count, Callback callback = {});
  static void UpdateGold(engine::Text* text, uint64_t amount);  // jumps to this amount

  static void RefreshDiamond(engine::Text* text);
  // Adds `count`, which may be negative, to the displayed balance.
  static void RefreshDiamond(engine::Text* text, int count, Callback callback = {});

  static void RefreshCoins(engine::Text* text);
  static void RefreshCoins(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshCoins(engine::Text* text, uint64_t count, Callback callback = {});

  static void RefreshAdCoupon(engine::Text* text);
  static void RefreshAdCoupon(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshAdCoupon(engine::Text* text, uint64_t count, Callback callback = {});
};
