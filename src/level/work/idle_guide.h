#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

using GuidePlace = std::function<std::optional<Vec3>()>;

// Keeps the step's `_v`, for the rest of the step, on where the player is `needed`, whatever he does, and
// once he has been idle on his `work`; without this on the nearest open cell, while the cells still count.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, GuidePlace needed, GuidePlace work = {});
