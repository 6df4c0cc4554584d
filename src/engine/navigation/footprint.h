#pragma once

#include <glm/glm.hpp>

#include <array>
#include <cstdint>

namespace engine::navigation {

// One size of walker serves all.
inline constexpr float kWalkerRadius = 0.2f;
inline constexpr float kWalkerHeight = 2;
inline constexpr float kStepHeight = 0.2f;
inline constexpr float kCarvingHeight = kStepHeight + 0.001f;

inline glm::vec2 OnGround(glm::vec3 point) { return {point.x, point.z}; }
inline bool IsFinite(glm::vec3 point) { return std::isfinite(point.x + point.y + point.z); }

// What an obstacle takes out of the ground: a convex outline in x and z between two heights.
struct Footprint {
  // Of any box, also a tilted one, given by its corners in the world.
  static Footprint OfBox(const std::array<glm::vec3, 8>& corners);

  bool Contains(glm::vec2 point) const;
  bool IsCrossedBy(glm::vec2 from, glm::vec2 to) const;
  // Whether somebody who stands at this height can neither step onto it nor walk below it.
  bool BlocksAt(float groundHeight) const;

  std::array<glm::vec2, 8> outline{};  // anticlockwise in (x, z)
  int count = 0;
  glm::vec3 min{}, max{};
  uint64_t signature = 0;  // equal for equal footprints
};

}  // namespace engine::navigation
