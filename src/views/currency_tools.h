#pragma once

#include <cstdint>
#include <functional>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Text;
}

// What the currency counters show and where they are counting to. It is not the store: callers change
// GameData and this side by side.
class CurrencyTools {
 public:
  // Runs when a count ends. Gold, coins and coupons share one queue, and a call that has nothing to count
  // leaves its callback there for the next count.
  using Callback = std::function<void()>;

  static inline PerRun<uint64_t> targetGoldCount;
  static inline PerRun<int> targetDiamondCount;
  static inline PerRun<uint64_t> targetCoinsCount;
  static inline PerRun<uint64_t> targetAdCouponCount;

  static void Init();              // takes all four from their stores
  static void RefreshLocalData();  // writes the coins and diamonds shown back to theirs

  // Diamonds (also fewer) or coins, into the store and past RefreshLocalData. The rest needs no such care.
  static void EarnAtWork(ECurrencyType currency, int count);

  static uint64_t ToCount(float amount);  // truncates; 0 for what is negative or no number

  // Whether the player can afford it; nothing is taken.
  static bool GoldConsume(uint64_t amount) { return *targetGoldCount >= amount; }
  static bool DiamondConsume(int amount) { return *targetDiamondCount >= amount; }
  static bool CoinsConsume(uint64_t amount) { return *targetCoinsCount >= amount; }

  // With a text alone: shows the target at once. With `isAdd`: counts up or down by `count`. Without it:
  // counts up by `count` times the income multiplier. Gold sends "On_Refresh_Money", coins send
  // "On_Refresh_Coin".
  static void RefreshGold(engine::Text* text);
  static void RefreshGold(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshGold(engine::Text* text, uint64_t count, Callback callback = {});
  static void RefreshGoldNoMultiplier(engine::Text* text, uint64_t count, Callback callback = {});
  static void UpdateGold(engine::Text* text, uint64_t amount);  // jumps to this amount

  static void RefreshDiamond(engine::Text* text);
  static void RefreshDiamond(engine::Text* text, int count, Callback callback = {});  // negative counts down

  static void RefreshCoins(engine::Text* text);
  static void RefreshCoins(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshCoins(engine::Text* text, uint64_t count, Callback callback = {});

  static void RefreshAdCoupon(engine::Text* text);
  static void RefreshAdCoupon(engine::Text* text, uint64_t count, bool isAdd, Callback callback);
  static void RefreshAdCoupon(engine::Text* text, uint64_t count, Callback callback = {});
};
