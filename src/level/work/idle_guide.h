#pragma once

#include "framework/engine_names.h"

class BaseStepClass;

// For work on one open surface. Keeps the step's `_v` on the area that the player needs, if `neededArea`
// gives one, or else, when he has been idle, on the nearest open cell.
Routine GuideIdlePlayer(Ref<BaseStepClass> step, std::function<const SceneObject*()> neededArea);
