#pragma once

#include "engine/assets/type.h"

namespace engine {

enum class Ease { Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InBack, OutBack };
DESCRIBED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InBack, OutBack)

// How far a movement has come, 0 to 1, after the fraction t of its time. Exactly 0 and 1 at the ends; InBack
// and OutBack overshoot in between.
float Eased(Ease ease, float t);

}  // namespace engine
