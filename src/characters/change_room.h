#pragma once

#include "framework/engine_names.h"

namespace MetaHandler {

// Tells other code whether the player is switching houses.
struct ChangeRoom {
  struct OpenData {
    static inline PerRun<bool> canNav{true};  // false during a switch: characters then plan no paths
  };
};

}  // namespace MetaHandler
