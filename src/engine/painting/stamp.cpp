/*
 * Works out how far a swept brush covers each texel of a mask, and changes the texel to match.
 * Onto first narrows the mask to the cells under Reach, then measures the distance from each
 * texel's centre to the stroke. Blend gets the resulting cover together with the opacity and
 * applies the blend mode.
 */
#include "engine/painting/stamp.h"

#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"

namespace engine {
namespace {

constexpr float kHardestEdge = 1e-3f;
constexpr uint8_t kHalf = 128;

// Adding a half rounds to the nearest value, since the cast cuts off the fraction.
uint8_t Mix(uint8_t from, uint8_t to, float share) { return uint8_t(from + (to - from) * share + 0.5f); }

// Except with Replace, the brush's coverage limits how far alpha changes, so a soft edge stays soft when it
// is painted again.
void Blend(Texel& texel, PaintBlend blend, Texel paint, float cover, float opacity) {
  const float share = cover * opacity;
  const int step = int(paint.a * share + 0.5f), covered = int(255 * cover + 0.5f);
  switch (blend) {
    case PaintBlend::Replace:
      texel = {Mix(texel.r, paint.r, share), Mix(texel.g, paint.g, share), Mix(texel.b, paint.b, share),
               Mix(texel.a, paint.a, share)};
      return;
    case PaintBlend::Erase:
      // Alpha never falls below what the cover leaves over. With a cover of 0.5 and full paint,
      // 200 falls to 127 instead of 72, and a second pass leaves it at 127.
      texel.a = std::max(texel.a - step, std::min<int>(texel.a, 255 - covered));
      return;
    case PaintBlend::Mow:
      // Once alpha has reached half, later passes keep the green of the earlier one, so mowing
      // again doesn't turn a stripe.
      if (texel.a < kHalf) texel.g = paint.g;
      break;
    case PaintBlend::Over: {
      const float hue = texel.a == 0 ? 1 : step / 255.f;  // a transparent texel's own colour doesn't count
      texel = {Mix(texel.r, paint.r, hue), Mix(texel.g, paint.g, hue), Mix(texel.b, paint.b, hue), texel.a};
      break;
    }
  }
  // The step is held to the cover, but a texel that already has more alpha keeps it.
  texel.a = std::min(texel.a + step, std::max<int>(texel.a, covered));
}

}  // namespace

Bounds Stamp::Reach() const {
  // Cover fades out at 1 + softness / 2 radii from the centre, so the full width is 2 + softness
  // radii, for example 2.2 with a softness of 0.2.
  Bounds reach = Bounds::Around(kZero, radii * (2 + softness)).Transformed(Compose(from, rotation, kOne));
  reach.Include(Bounds{reach.min + to - from, reach.max + to - from});
  return reach;
}

void Stamp::Onto(Texture& mask, const MaskFrame& frame, const Texture* limit) const {
  // The radii are divisors below, so a brush that is flat along an axis paints nothing.
  if (!(std::min({radii.x, radii.y, radii.z}) > 0)) return;
  const auto [first, end] = frame.CellsUnder(Reach(), mask.Size());
  if (first.x >= end.x || first.y >= end.y) return;

  // In the brush's own space its radius is 1, and the stroke begins at the origin.
  const auto inBrush = [&](Vec3 offset) { return glm::conjugate(rotation) * offset / radii; };
  const Vec3 stepX = inBrush(frame.u) / float(mask.Width()), stepY = inBrush(frame.v) / float(mask.Height());
  // The half steps move the samples from the corners of the texels to their centres.
  const Vec3 origin = inBrush(frame.corner - from) + (stepX + stepY) * 0.5f;
  const Vec3 stroke = inBrush(to - from);
  // The dot product with this gives the position along the stroke as a share from 0 to 1. The
  // lower limit avoids dividing by zero for a single dab, whose stroke has no length.
  const Vec3 along = stroke / std::max(SquaredLength(stroke), 1e-12f);
  const float edge = std::max(softness, kHardestEdge);
  const auto coverAt = [&](int x, int y) {
    Vec3 point = origin + stepX * float(x) + stepY * float(y);
    point = glm::abs(point - stroke * Clamp01(glm::dot(point, along)));
    const float distance = shape == BrushShape::Box ? std::max({point.x, point.y, point.z}) : Length(point);
    // With an edge of 0.2, cover is 1 up to a distance of 0.9, a half at 1 and 0 from 1.1 on.
    return Clamp01(0.5f + (1 - distance) / edge);
  };

  // A brush is convex: if it covers the corners, it covers everything between them.
  const glm::ivec2 last = end - 1;
  const bool coversAll = std::min({coverAt(first.x, first.y), coverAt(last.x, first.y),
                                   coverAt(first.x, last.y), coverAt(last.x, last.y)}) == 1;
  const Texel paint = Texel::Of(color);
  const std::span<Texel> texels = mask.Edit(first, end);
  for (int y = first.y; y < end.y; y++) {
    for (int x = first.x; x < end.x; x++) {
      float cover = coversAll ? 1 : coverAt(x, y);
      if (limit)
        cover *= limit->Pixel(x * limit->Width() / mask.Width(), y * limit->Height() / mask.Height()).a;
      if (cover > 0) Blend(texels[y * mask.Width() + x], blend, paint, cover, Clamp01(opacity));
    }
  }
}

}  // namespace engine
