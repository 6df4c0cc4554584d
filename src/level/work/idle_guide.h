#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

using GuidePlace = std::function<std::optional<Vec3>()>;

// Updates the step's `_v` until the step ends. It points to where the player is `needed`, if anywhere, and
// otherwise, once the player has been idle for a while, to the `work` that is left. Without `work` that is
// the nearest open cell, as long as cells still count for the progress.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, GuidePlace needed, GuidePlace work = {});
