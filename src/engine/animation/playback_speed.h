#pragma once

#include <cmath>

#include "engine/debug/log.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Game code computes speeds, and a single 0 / 0 would make the playback time NaN for good.
inline void RejectNonFiniteSpeed(float& speed, const SceneObject& object) {
  if (std::isfinite(speed)) return;
  Error(object.Path(), ": an animation cannot play at the speed ", speed);
  speed = 1;
}

}  // namespace engine
