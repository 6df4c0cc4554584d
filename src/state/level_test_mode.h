#pragma once

#include <optional>

#include "framework/engine_names.h"

// The level scene's test switches, while that scene runs in test mode.
struct LevelTestMode {
  static inline PerRun<bool> isOn;                     // if true, upgrades multiply speed and capacity
  static inline PerRun<std::optional<int>> specLevel;  // the special order to play
};
