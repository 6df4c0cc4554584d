#pragma once

#include <cstdint>

// Where and how the player gained or spent something, and what it was
enum class GAItemType { game, gameSP, task, meta, store, skin };
enum class GAItemId { reward, ad, coupon, skill, buy, buff, swap, free = 9 };
enum class GACurrency {
  skinA = 1,
  skinB,
  skinC,
  skinD,
  money,
  gold,
  coupon,
  boxB,
  boxC,
  boxDino,
  timeMins,
  itemAdd,
  itemBack,
  itemPower
};
enum class GACustomDimensions1 {
  NewIntTriggersAndTimers0,
  NewIntTriggersAndTimers1,
  NewIntTriggersAndTimers2,
  NewIntTriggersAndTimers3
};
enum class GACustomDimensions2 { pixelGrassA, pixelGrassB };

// The place to connect a publisher's service that counts what players gain and spend. None is connected.
class GAWrap {
 public:
  static void InitializeGASetup() {}
  static void AddResource(GAItemType itemType, GAItemId itemId, GACurrency currency, int64_t count) {}
  static void SubtractResource(GAItemType itemType, GAItemId itemId, GACurrency currency, int64_t count) {}
  static void CustomEvent1(GACustomDimensions1 custom) {}
  static void CustomEvent2(GACustomDimensions2 custom) {}
};
