#pragma once

#include "framework/engine_names.h"

namespace MetaHandler {

// What the switch between houses shares with others.
struct ChangeRoom {
  struct OpenData {
    static inline PerRun<bool> canNav{true};  // off during a switch: planners neither plan nor watch
  };
};

}  // namespace MetaHandler
