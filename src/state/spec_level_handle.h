#pragma once

#include "framework/engine_names.h"

struct 活动关卡表_Entity;

// Which special order is being played, and what the house has to show of the last one.
class SpecLevelHandle {
 public:
  static void Init();  // picks the order's row

  static int s_specLevelNo();
  static const 活动关卡表_Entity& activityLevelConfigData();
  static const 活动关卡表_Entity* lastActivityLevelConfigData();  // null once the house has shown the result

  static inline PerRun<int> s_specLevel;
  static inline PerRun<bool> s_canEnter;     // a special level is being played
  static inline PerRun<float> s_addSeconds;  // bought at the time-out, not yet on the clock
  static inline PerRun<bool> s_justNoThanks;
  static inline PerRun<int> s_lastSpecLevelNo{-1};
  static inline PerRun<int> s_lastSpecRewordCount{-1};
  static inline PerRun<int> s_rewardMoney;
};
