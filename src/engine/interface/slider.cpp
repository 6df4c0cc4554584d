/*
 * Turns presses and drags along a track into a value from 0 to 1, shown by the fill and the
 * handle. Pointer events go through SetValue as calls from code do, but only OnPointer runs the
 * bindings, and only if the clamped value differs.
 */
#include "engine/interface/slider.h"

#include "engine/assets/describe.h"
#include "engine/interface/bindings.h"
#include "engine/interface/canvas.h"

namespace engine {

void Slider::SetValue(float value) {
  // NaN, such as 0 / 0 on a track without width, becomes 0; it would differ even from itself in
  // OnPointer.
  value_ = std::isnan(value) ? 0 : Clamp01(value);
  if (fill) fill->SetFill(value_);
  if (handle) handle->SetLocalPosition({Need<Rectangle>()->Local().At({value_, 0.5f}), 0});
}

bool Slider::Handles(PointerEventKind kind) const {
  return interactable && (kind == PointerEventKind::Down || kind == PointerEventKind::Drag);
}

void Slider::OnPointer(const PointerEvent& event) {
  const std::optional<Vec2> finger = ScreenToLocal(Object(), event.position);
  if (!finger) return;
  const Rect track = Need<Rectangle>()->Local();
  const float before = value_;
  SetValue((finger->x - track.min.x) / track.Size().x);
  if (value_ != before) RunBindings(Object(), onValueChanged);
}

void Slider::Describe(Type<Slider>& type) {
  type.Fields<&Slider::fill, &Slider::handle, &Slider::interactable, &Slider::value_,
              &Slider::onValueChanged>();
}
DESCRIBED(Slider);

}  // namespace engine
