#pragma once

#include "engine/assets/type.h"

namespace engine {

enum class Ease { Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InBack, OutBack };
DESCRIBED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InBack, OutBack)

// The progress of a movement, 0 to 1, when the fraction t of its duration has passed. Exactly 0 and 1 at the
// ends; InBack and OutBack overshoot in between.
float Eased(Ease ease, float t);

}  // namespace engine
