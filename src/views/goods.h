#pragma once

#include "framework/engine_names.h"

// Where and when the icons of a currency start to fly to the bar. Coupons ignore this.
struct GoodsFlight {
  std::optional<Vec3> from;  // a world position on the canvas; without it they start beside the counter
  float delay = 0;           // seconds until they start
};

// Gives the player the item with this id of 道具表: a currency, skills, packs or clothes. It is saved when
// this returns. Currencies also fly to the bar, except at work, where the bar shows the day's pay.
void GiveGoods(int id, int count, const GoodsFlight& flight = {});
