// What the farm's activities let the rest of the house know.
#pragma once

#include "framework/engine_names.h"

struct SceneAnimal {
  struct OpenData {
    static inline PerRun<bool> canSpread;  // the player stands where animals are fed
  };
};

struct WaterPlant {
  struct OpenData {
    static inline PerRun<bool> canWater;  // the player stands at the vegetable beds
  };
};
