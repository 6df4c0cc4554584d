#pragma once

#include "engine/scene/per_run.h"

// What the money buff, which lasts across scenes, tells the rest of the game.
struct GameGlobalBuffOpenData {
  static inline engine::PerRun<float> multiBenifitMoney_multiplier{1};
};
