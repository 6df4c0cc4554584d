#pragma once

#include "framework/engine_names.h"

// The tuning that all kinds of work share.
struct OpenParams_Common : engine::Asset {
  static std::shared_ptr<OpenParams_Common> Cached();  // never null; without a file, has the defaults below

  float appearQuickFinishBtnPercent = 5;  // also the target of a timed challenge; at most 100
  // Seconds that a companion waits at the drop point, at the supply, and where it picks up goods by hand.
  float throwWaitSec = 0;
  float supplyWaitSec = 0;
  float handWaitSec = 0;

  static void Describe(Type<OpenParams_Common>& type);
};
