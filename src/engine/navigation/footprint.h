#pragma once

#include <glm/glm.hpp>

#include <array>
#include <cstdint>

namespace engine::navigation {

// Paths assume that every walker has this size.
inline constexpr float kWalkerRadius = 0.2f;
inline constexpr float kWalkerHeight = 2;
inline constexpr float kStepHeight = 0.2f;
inline constexpr float kCarvingHeight = kStepHeight + 0.001f;

inline glm::vec2 OnGround(glm::vec3 point) { return {point.x, point.z}; }
inline bool IsFinite(glm::vec3 point) { return std::isfinite(point.x + point.y + point.z); }

// The space that an obstacle takes up: a convex outline in x and z between two heights.
struct Footprint {
  // Takes the corners of any box in the world, even a tilted one.
  static Footprint OfBox(const std::array<glm::vec3, 8>& corners);

  bool Contains(glm::vec2 point) const;
  bool IsCrossedBy(glm::vec2 from, glm::vec2 to) const;
  // Whether a walker at this height can neither step onto it nor walk under it.
  bool BlocksAt(float groundHeight) const;

  std::array<glm::vec2, 8> outline{};  // anticlockwise in (x, z)
  int count = 0;
  glm::vec3 min{}, max{};
  uint64_t signature = 0;  // equal for equal footprints
};

}  // namespace engine::navigation
