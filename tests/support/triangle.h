#pragma once

#include "framework/engine_names.h"

// The distance to the triangle in lengths of the ray's direction; infinity if the ray misses it.
inline float WayToTriangle(const engine::Ray& ray, Vec3 a, Vec3 b, Vec3 c) {
  const Vec3 ab = b - a, ac = c - a, across = glm::cross(ray.direction, ac);
  const float size = glm::dot(ab, across);
  if (std::abs(size) < 1e-9f) return INFINITY;
  const Vec3 start = ray.origin - a, other = glm::cross(start, ab);
  const float u = glm::dot(start, across) / size, v = glm::dot(ray.direction, other) / size;
  const float along = glm::dot(ac, other) / size;
  return u >= 0 && v >= 0 && u + v <= 1 && along > 0 ? along : INFINITY;
}
