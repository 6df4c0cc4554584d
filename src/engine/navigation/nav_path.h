#pragma once

#include <glm/glm.hpp>

#include <vector>

namespace engine {

enum class NavPathStatus {
  None,     // no active surface, or no room to stand on it
  Partial,  // the target can't be reached: the path ends as near to it as one can get
  Complete,
};

// Keep one and hand it in again: planning then allocates nothing.
struct NavPath {
  NavPathStatus status = NavPathStatus::None;
  std::vector<glm::vec3> corners;  // corner 0 is the start; standing at the target gives only that one
};

}  // namespace engine
