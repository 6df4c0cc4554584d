#pragma once

#include "engine/scene/random.h"

namespace Vela::Common {

struct IntRange {
  int RandomValue() const { return engine::Random::Range(min, max); }  // `max` is excluded

  int min = 0;
  int max = 0;
};

struct FloatRange {
  float RandomValue() const { return engine::Random::Range(min, max); }

  float min = 0;
  float max = 0;
};

struct MathExtend {
  // `f`, changed at random by up to the fraction `range` of itself.
  static float Offset(float f, float range) { return f * (1 + engine::Random::Range(-range, range)); }
};

}  // namespace Vela::Common
