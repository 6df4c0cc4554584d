#pragma once

#include <optional>

#include "engine/navigation/nav_path.h"
#include "engine/scene/maths.h"

namespace engine {

// Queries the active surfaces of agent type 0; if there are several, the nearest one answers.
class Navigation {
 public:
  // Searches at any distance; empty only if there is no ground at all.
  static std::optional<Vec3> NearestPoint(Vec3 point);
  // Returns false if there is no path at all. If the target is out of reach, the path is partial.
  static bool FindPath(Vec3 from, Vec3 to, NavPath& path);
  // Returns how much of a short move is possible, straight on or along the edge of the ground.
  static Vec3 MoveAlongSurface(Vec3 from, Vec3 move);

 private:
  static constexpr int kAgentType = 0;
};

namespace detail {
void UpdateNavigation();  // once a frame: rebuilds the ground in a few tiles whose obstacles have changed
}

}  // namespace engine
