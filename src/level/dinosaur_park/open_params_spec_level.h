#pragma once

#include "framework/engine_names.h"

// How one kind of dinosaur behaves. Times are seconds, `moveSpd` is in units a second.
struct DinosaurPropertyData {
  std::string name;
  float moveAniSpd = 0;
  float moveSpd = 0;
  float idleSec = 0;
  float runSec = 0;                     // the duration of its longest walk
  bool isOpen_idleAfterImpact = false;  // it stops to prance when it has knocked the player down
  float stunDuration = 0;
  bool isOpenChase = false;
  float chaseDuration = 0;
  float chaseRadius = 0;

  static void Describe(Type<DinosaurPropertyData>& type);
};

// The tuning of the dinosaur parks.
struct OpenParams_SpecLevel : engine::Asset {
  bool isOpen5SecCountDown = false;  // for testers: the time is up after 5 seconds
  float continueAddSeconds = 0;
  float continueNeedCoin = 0;
  float redLeftSec = 0;
  std::vector<DinosaurPropertyData> list_dinosaurPropertyData;

  float hitFlyDuration = 0;
  float hitBackHorizontalSpd = 0;
  float hitBackUpSpd = 0;
  float chaseInterval = 0;  // seconds without a chase after an impact

  float grassStackDropSpeed = 3;
  float grassStackDropInterval = 0.1f;
  int grassStackDropWave = 3;

  static const OpenParams_SpecLevel& Loaded();  // the first call takes the asset from the cache
  static void Describe(Type<OpenParams_SpecLevel>& type);
};
