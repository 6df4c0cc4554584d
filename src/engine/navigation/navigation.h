#pragma once

#include <optional>

#include "engine/navigation/nav_path.h"
#include "engine/scene/maths.h"

namespace engine {

// Questions to the built surfaces of agent type 0 that are active; of several, the nearest answers.
class Navigation {
 public:
  // However far away it is. None only when there is no ground at all.
  static std::optional<Vec3> NearestPoint(Vec3 point);
  // False when there is no path at all; a target out of reach gives a partial one.
  static bool FindPath(Vec3 from, Vec3 to, NavPath& path);
  // As much of a short way as one could walk straight on, or along the edge of the ground.
  static Vec3 MoveAlongSurface(Vec3 from, Vec3 way);

 private:
  static constexpr int kAgentType = 0;
};

namespace detail {
void UpdateNavigation();  // once a frame: carves a few tiles where obstacles have changed
}

}  // namespace engine
