#pragma once

#include "framework/engine_names.h"

// While it leads the player to a piece of furniture, the buy tips show from these distances.
class StaffTaskGoToGuide {
 public:
  static constexpr float kNoRadius = -1;  // the house's own setting holds

  static inline PerRun<float> innerRadius{kNoRadius};
  static inline PerRun<float> outerRadius{kNoRadius};
};
