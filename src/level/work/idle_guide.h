#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

// Where the arrow leads a player, and when.
struct IdleGuide {
  using Place = std::function<std::optional<Vec3>()>;

  Place needed;        // he must go there now, whatever he does; none: to his work
  Place work;          // shown once he has been idle; without this the nearest open cell
  bool rests = false;  // once he has been where he was needed; otherwise it stays there until he works
};

// Keeps the step's `_v` on that place for the rest of the step.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, IdleGuide guide);
