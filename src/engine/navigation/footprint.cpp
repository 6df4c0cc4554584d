/*
 * Reduces a box to the convex outline it covers on the ground plus its lowest and highest point,
 * and answers whether that space is in a walker's way. OfBox does the work once, and the other
 * methods only read its result. They rely on the outline being anticlockwise, so that inside means
 * left of all edges.
 */
#include "engine/navigation/footprint.h"

#include <algorithm>
#include <bit>

namespace engine::navigation {
namespace {

float Cross(glm::vec2 a, glm::vec2 b) { return a.x * b.y - a.y * b.x; }

// The shift brings the high bits back down, since a multiplication only carries upwards. The
// result depends on the order of the values.
uint64_t Mix(uint64_t hash, float value) {
  hash = (hash ^ std::bit_cast<uint32_t>(value)) * 0x9E3779B97F4A7C15ull;
  return hash ^ (hash >> 29);
}

}  // namespace

Footprint Footprint::OfBox(const std::array<glm::vec3, 8>& corners) {
  Footprint result{.min = corners[0], .max = corners[0]};
  std::array<glm::vec2, 8> points;
  for (size_t i = 0; i < corners.size(); ++i) {
    // An empty footprint contains and crosses nothing, because its count is 0.
    if (!IsFinite(corners[i])) return {};
    result.min = glm::min(result.min, corners[i]);
    result.max = glm::max(result.max, corners[i]);
    points[i] = OnGround(corners[i]);
  }

  // Finds the convex hull: first its lower side from left to right, then its upper side back.
  constexpr float kMinSquaredEdge = 1e-6f;
  std::ranges::sort(points, {}, [](glm::vec2 point) { return std::pair(point.x, point.y); });
  // The first pass leaves at most 7 points and the second adds up to 8, so 16 are enough.
  std::array<glm::vec2, 16> hull;
  int count = 0;
  for (int chain = 0; chain < 2; ++chain) {
    const int start = count;
    for (const glm::vec2 point : points) {
      while (count >= start + 2 && Cross(hull[count - 1] - hull[count - 2], point - hull[count - 2]) <= 0) {
        --count;
      }
      hull[count++] = point;
    }
    --count;
    std::ranges::reverse(points);
  }
  // Skips tiny edges: due to rounding errors, a box's lower corner may be slightly beside the one above it.
  for (int i = 0; i < std::min(count, 8); ++i) {
    const glm::vec2 next = hull[(i + 1) % count];
    if (glm::dot(next - hull[i], next - hull[i]) > kMinSquaredEdge) result.outline[result.count++] = hull[i];
  }
  if (result.count < 3) return {};

  // Unused outline entries are zero and get mixed in too, so equal boxes agree in all eight.
  result.signature = Mix(Mix(1, result.min.y), result.max.y);
  for (const glm::vec2 point : result.outline)
    result.signature = Mix(Mix(result.signature, point.x), point.y);
  return result;
}

// A segment without length is inside unless an edge has it on its outer side. The rim counts as
// inside.
bool Footprint::Contains(glm::vec2 point) const { return IsCrossedBy(point, point); }

bool Footprint::IsCrossedBy(glm::vec2 from, glm::vec2 to) const {
  float enter = 0, leave = 1;
  for (int i = 0; i < count; ++i) {
    const glm::vec2 edge = outline[(i + 1) % count] - outline[i];
    const float start = Cross(edge, from - outline[i]), end = Cross(edge, to - outline[i]);
    if (start < 0 && end < 0) return false;
    // Narrows down the part of the segment that is inside. From x -1 to 3 across a square from 0
    // to 2, it enters at 0.25 and leaves at 0.75.
    if (start < 0) enter = std::max(enter, start / (start - end));
    if (end < 0) leave = std::min(leave, start / (start - end));
  }
  return count > 0 && enter <= leave;
}

bool Footprint::BlocksAt(float groundHeight) const {
  return max.y > groundHeight + kCarvingHeight && min.y < groundHeight + kWalkerHeight;
}

}  // namespace engine::navigation
