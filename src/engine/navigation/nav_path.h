#pragma once

#include <glm/glm.hpp>

#include <vector>

namespace engine {

enum class NavPathStatus {
  None,     // no active surface, or no room to stand on it
  Partial,  // the target can't be reached: the path ends as near to it as possible
  Complete,
};

// Reuse the same path for many calls: planning then allocates nothing.
struct NavPath {
  NavPathStatus status = NavPathStatus::None;
  std::vector<glm::vec3> corners;  // corner 0 is the start, and the only one if the target is there
};

}  // namespace engine
