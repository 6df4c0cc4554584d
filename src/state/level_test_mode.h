#pragma once

#include <optional>

#include "framework/engine_names.h"

// The level scene's test switches, while that scene runs in test mode.
struct LevelTestMode {
  static inline PerRun<bool> isOn;                     // true in test mode; upgrade levels count only then
  static inline PerRun<std::optional<int>> specLevel;  // the special order to play
};
