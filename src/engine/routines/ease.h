#pragma once

#include "engine/assets/type.h"

namespace engine {

enum class Ease { Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InBack, OutBack };
DESCRIBED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InBack, OutBack)

// The share of the way after the share t of the time. Exactly 0 and 1 at the ends; the back eases overshoot.
float Eased(Ease ease, float t);

}  // namespace engine
