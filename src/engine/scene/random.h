#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "engine/scene/maths.h"

namespace engine {

// The random numbers that decide how a game goes. Effects such as particles use their own, so that a run
// plays the same with and without them.
class Random {
 public:
  static void Seed(uint64_t seed);
  static int Range(int from, int to);        // never `to`, unless both are equal; `to` may be the smaller one
  static float Range(float from, float to);  // both ends included
  static float Value() { return Range(0.f, 1.f); }
  static Vec2 InsideCircle();
  static Vec3 InsideSphere();

  // The next random numbers will be these fractions, 0 to 1, of their ranges.
  static void Script(std::initializer_list<float> shares);
};

std::string NewGuid();  // from the system, never from Random

}  // namespace engine
