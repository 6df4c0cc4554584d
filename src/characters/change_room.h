#pragma once

#include "framework/engine_names.h"

namespace MetaHandler {

// State of the switch between houses that other code needs.
struct ChangeRoom {
  struct OpenData {
    static inline PerRun<bool> canNav{true};  // false during a switch: characters then plan no paths
  };
};

}  // namespace MetaHandler
