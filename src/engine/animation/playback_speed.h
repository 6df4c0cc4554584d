#pragma once

#include <cmath>

#include "engine/debug/log.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Reports a speed that isn't finite and replaces it with 1. A single 0 / 0 in game code would otherwise make
// the playback time NaN for good.
inline void RejectNonFiniteSpeed(float& speed, const SceneObject& object) {
  if (std::isfinite(speed)) return;
  Error(object.Path(), ": an animation cannot play at the speed ", speed);
  speed = 1;
}

}  // namespace engine
