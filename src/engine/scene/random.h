#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "engine/scene/maths.h"

namespace engine {

// The game's one source of chance. What is only to look at (particles) keeps numbers of its own, so that
// a run plays the same with and without it.
class Random {
 public:
  static void Seed(uint64_t seed);
  static int Range(int from, int to);  // `to` is excluded; bounds in either order; equal ones give `from`
  static float Range(float from, float to);  // both ends included
  static float Value() { return Range(0.f, 1.f); }
  static Vec2 InsideCircle();
  static Vec3 InsideSphere();

  // The next draws fall at these shares, 0 to 1, of their ranges.
  static void Script(std::initializer_list<float> shares);
};

std::string NewGuid();  // from the system, never from Random

}  // namespace engine
