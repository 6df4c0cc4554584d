#pragma once

#include "framework/engine_names.h"

// The icons of a currency on their way into the bar.
struct GoodsFlight {
  std::optional<Vec3> from;  // a world position on the canvas; without it they start beside the counter
  float delay = 0;           // after the saving
};

// Gives the player what an id of 道具表 stands for: a currency, skills, packs or clothes. It is in the save
// when this returns; only a currency has a flight. At work nothing flies, since the bar counts the day's pay
// there.
void GiveGoods(int id, int count, const GoodsFlight& flight = {});
