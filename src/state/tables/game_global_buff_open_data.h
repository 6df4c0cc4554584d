#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/assets/type.h"
#include "engine/scene/per_run.h"

// Times are in seconds.
struct OpenParams_GameGlobalBuff : engine::Asset {
  float saveIntervalSec = 0;
  float multiBenifitMoney_FirstFreeduration = 0;
  float multiBenifitMoney_duration = 0;
  float multiBenifitMoney_multiplier = 1;
  float multiBenifitMoney_coinPrice = 0;
  int multiBenifitMoney_buyNumLimit = 0;     // per UTC day
  float multiBenifitMoney_delayShowSec = 0;  // the countdown appears this long after a purchase

  static void Describe(engine::Type<OpenParams_GameGlobalBuff>& type);
};

// The state of the money buff, where other code can read it. The buff lasts across scenes.
struct GameGlobalBuffOpenData {
  static inline engine::PerRun<float> multiBenifitMoney_multiplier{1};
  static inline engine::PerRun<float> multiBenifitMoney_leftBuyNum;
  // Null until it has loaded.
  static inline engine::PerRun<std::shared_ptr<const OpenParams_GameGlobalBuff>> openParams_GameGlobalBuff;
};
