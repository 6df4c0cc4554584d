#pragma once

#include "framework/engine_names.h"

// The tuning that all kinds of work share.
struct OpenParams_Common : engine::Asset {
  static std::shared_ptr<OpenParams_Common> Cached();  // never none: without its file these values hold

  float appearQuickFinishBtnPercent = 5;  // above 100 it counts as 100
  // Seconds that a companion stands at the drop point, at the supply, and at what it takes in its hands.
  float throwWaitSec = 0;
  float supplyWaitSec = 0;
  float handWaitSec = 0;

  static void Describe(Type<OpenParams_Common>& type);
};
