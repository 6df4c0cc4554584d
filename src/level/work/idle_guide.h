#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

using GuidePlace = std::function<std::optional<Vec3>()>;

// Keeps the step's `_v`, the target of the arrow, up to date until the step ends. The arrow points to the
// place that `needed` returns, if any. Otherwise, once the player has been idle for a while, it points to the
// place that `work` returns. If `work` returns zero, the arrow is hidden; if it returns nothing, the arrow
// stays as it is. Without `work`, the arrow points to the nearest open cell, as long as cells still count
// towards the progress.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, GuidePlace needed, GuidePlace work = {});
