#pragma once

#include <optional>

#include "framework/engine_names.h"

// What the level scene's test switches say, for as long as that scene runs with them.
struct LevelTestMode {
  static inline PerRun<bool> isOn;                     // bought upgrades count in the role's numbers
  static inline PerRun<std::optional<int>> specLevel;  // the special order to play
};
