// The areas in which the Judge classes mark cells and search for work.
#pragma once

#include <array>

#include "framework/engine_names.h"

// A rectangle on the ground, turned by `angle` degrees. Points on its border count as outside.
class TurnedRectangle {
 public:
  TurnedRectangle(Vec3 centre, Vec2 sides, float angle)
      : centre_(centre),
        half_(sides / 2.f),
        cos_(std::cos(angle * engine::kDegToRad)),
        sin_(std::sin(angle * engine::kDegToRad)) {}

  bool Contains(Vec3 point) const {
    const float dx = point.x - centre_.x, dz = point.z - centre_.z;
    return std::abs(cos_ * dx - sin_ * dz) < half_.x && std::abs(sin_ * dx + cos_ * dz) < half_.y;
  }

 private:
  Vec3 centre_;
  Vec2 half_;
  float cos_, sin_;
};

// All points less than `halfAngle` degrees off a direction. It compares cosines, because an arc cosine for
// every cell of a grid would be slow.
class Cone {
 public:
  Cone(Vec3 apex, Vec3 direction, float halfAngle)
      : apex_(apex),
        direction_(Normalise(direction)),
        minCos_(halfAngle <= 0    ? kNever
                : halfAngle > 180 ? -kNever
                                  : std::cos(halfAngle * engine::kDegToRad)) {}

  bool Contains(Vec3 point) const {
    const Vec3 offset = point - apex_;
    // A zero vector counts as dead ahead.
    if (offset == kZero || direction_ == kZero) return minCos_ != kNever;
    return glm::dot(direction_, offset) > minCos_ * Length(offset);
  }

 private:
  static constexpr float kNever = 2;  // above any cosine

  Vec3 apex_, direction_;
  float minCos_;
};

// Calls `take` with up to `count` different random indices below `size`. It gives up after 500 tries.
template <class Take>
void PickDistinct(int count, int size, Take take) {
  std::array<int, 500> drawn;
  auto end = drawn.begin();
  for (size_t draw = 0; draw < drawn.size() && end - drawn.begin() < count && size > 0; ++draw) {
    const int index = Random::Range(0, size);
    if (std::find(drawn.begin(), end, index) != end) continue;
    *end++ = index;
    take(index);
  }
}
