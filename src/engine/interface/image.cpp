/*
 * Paints a sprite into the object's rectangle, if wanted at its own aspect ratio and only partly
 * filled.
 */
#include "engine/interface/image.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/painter.h"

namespace engine {

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
  if (sprite == sprite_) return;
  sprite_ = std::move(sprite);
  Changed();
}

void Image::SetNativeSize() {
  if (sprite_) Object()->GetOrAdd<Rectangle>()->SetSize(sprite_->size);
}

void Image::SetFill(float fill) {
  // NaN becomes 0, as it equals nothing, not even itself, and would count as a change at each
  // call.
  fill = std::isnan(fill) ? 0 : Clamp01(fill);
  if (fill == fill_) return;
  fill_ = fill;
  Changed();
}

void Image::SetFillMode(FillMode mode) {
  fillMode_ = mode;
  Changed();
}

void Image::Paint(Painter& painter, const Rect& rect) {
  Rect shown = rect;
  if (keepsAspect_ && sprite_ && sprite_->size.x > 0 && sprite_->size.y > 0) {
    // The smaller scale fits both ways: a sprite of 50 x 50 in 200 x 100 has scales 4 and 2, and
    // is shown centred at 100 x 100.
    const Vec2 scales = rect.Size() / sprite_->size;
    shown = Rect::Around(rect.Centre(), sprite_->size * std::min(scales.x, scales.y));
  }
  painter.DrawPart(sprite_.get(), shown, Colour(), fill_, fillMode_);
}

void Image::Describe(Type<Image>& type) {
  type.Extends<Graphic>();
  type.Fields<&Image::sprite_, &Image::fill_, &Image::fillMode_, &Image::keepsAspect_,
              &Image::isDecoration_>();
}
DESCRIBED(Image);

}  // namespace engine
