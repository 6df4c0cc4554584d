#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

using GuidePlace = std::function<std::optional<Vec3>()>;

// Keeps the step's `_v`, the target of the arrow, up to date until the step ends. If the player is `needed`
// somewhere, the arrow points there. Otherwise, once the player has been idle for a while, it points to the
// `work` that is left. By default that is the nearest open cell, as long as cells still count towards the
// progress. A `work` of zero hides the arrow, an empty one leaves it as it is.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, GuidePlace needed, GuidePlace work = {});
