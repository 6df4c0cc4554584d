/*
 * Turns pinches and wheel notches into powers of two, so that a gesture has the same relative
 * effect at each zoom.
 */
#include "engine/cameras/pinch_zoom.h"

#include "engine/assets/describe.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"

namespace engine {
namespace {
constexpr float kHalvingsPerScreenWidth = 2;
constexpr float kHalvingsPerNotch = 0.1f;
}  // namespace

void PinchZoom::Describe(Type<PinchZoom>& type) { type.Fields<&PinchZoom::zoom, &PinchZoom::limits>(); }
DESCRIBED(PinchZoom);

void PinchZoom::OnFrame() {
  // Half a screen width is one halving, from 40 to 20 degrees.
  const float halvings =
      Input::Pinch() / Screen::Size().x * kHalvingsPerScreenWidth + Input::Wheel() * kHalvingsPerNotch;
  if (halvings != 0) zoom = glm::clamp(zoom * std::exp2(-halvings), limits.x, limits.y);
}

}  // namespace engine
