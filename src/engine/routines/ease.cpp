/*
 * Maps the elapsed share of a movement to its progress, with one formula for each curve.
 */
#include "engine/routines/ease.h"

#include <cmath>

#include "engine/scene/maths.h"

namespace engine {
namespace {
constexpr float kPull = 1.70154f;  // makes InBack first move back by a tenth of the distance

float InBack(float t) { return t * t * Lerp(-kPull, 1, t); }
}  // namespace

float Eased(Ease ease, float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  switch (ease) {
    case Ease::Linear:
      break;
    case Ease::InSine:
      return 1 - std::cos(t * kPi / 2);
    case Ease::OutSine:
      return std::sin(t * kPi / 2);
    case Ease::InOutSine:
      return (1 - std::cos(t * kPi)) / 2;
    case Ease::InQuad:
      return t * t;
    case Ease::OutQuad:
      return t * (2 - t);
    case Ease::InBack:
      return InBack(t);
    case Ease::OutBack:
      // This is InBack turned round: at t = 0.5 InBack gives about -0.09, so OutBack gives about
      // 1.09, beyond the target.
      return 1 - InBack(1 - t);
  }
  return t;
}

}  // namespace engine
