/*
 * Turns sprites, bars and letters into the quads of a canvas. The drawing methods choose between
 * vector shapes, a texture and a glyph, and all end in Push, which drops what can't be seen and
 * applies the inherited clip, tint and fade from `state`. Affine carries positions from a node up
 * to the canvas, so `state` must be set for the node before anything is drawn.
 */
#include "engine/interface/painter.h"

#include "engine/graphics/texture.h"
#include "engine/interface/drawing.h"
#include "engine/interface/glyphs.h"
#include "engine/interface/keep_on_screen.h"

namespace engine {
namespace {

// These must match interface.frag. The kinds 0 to 3 are those of DrawnShape.
constexpr float kGlyph = 4, kPicture = 5;

const Drawing& PlainBox() {
  static const Drawing box{.shapes = {{.grows = Vec2(1)}}};
  return box;
}

// Null means that the sprite has a texture and no drawing, so callers may then use both sprite and
// texture unchecked.
const Drawing* DrawingOf(const Sprite* sprite) {
  if (sprite && sprite->drawing) return sprite->drawing.get();
  return sprite && sprite->texture ? nullptr : &PlainBox();
}

// True if every shape stretches fully with the size, so the drawing can be made shorter instead of
// cut. Empty drawings are excluded because DrawPart reads the first shape.
bool IsElastic(const Drawing& drawing) {
  return !drawing.shapes.empty() &&
         std::ranges::all_of(drawing.shapes, [](const DrawnShape& shape) { return shape.grows == Vec2(1); });
}

void Pack(Color colour, uint8_t (&bytes)[4]) {
  const float parts[] = {colour.r, colour.g, colour.b, colour.a};
  // Adding a half rounds to the nearest byte: 0.5 becomes 128. Clamping first keeps the value
  // within a byte.
  for (int i = 0; i < 4; i++) bytes[i] = static_cast<uint8_t>(Clamp01(parts[i]) * 255 + 0.5f);
}

}  // namespace

Affine Affine::Turned(Vec2 origin, float degrees) {
  if (degrees == 0) return {.origin = origin};
  const float c = std::cos(degrees * kDegToRad), s = std::sin(degrees * kDegToRad);
  return {{c, s}, {-s, c}, origin};
}

Affine Affine::Of(const SceneObject& node) {
  Affine place = Turned(node.LocalPosition(), node.LocalRotation() == kNoRotation ? 0 : node.LocalEuler().z);
  // Scaling the turned axes means that a point is scaled first, then turned, then moved.
  place.x *= node.LocalScale().x;
  place.y *= node.LocalScale().y;
  if (const KeepOnScreen* kept = node.Get<KeepOnScreen>()) place.origin += kept->Shift();
  return place;
}

Rect Affine::Around(const Rect& rect) const {
  const Vec2 size = rect.Size();
  // The upright box around the turned one: 100 by 20 turned by 90 degrees gives 20 by 100.
  return Rect::Around(*this * rect.Centre(), glm::abs(x) * size.x + glm::abs(y) * size.y);
}

std::optional<Vec2> Affine::Back(Vec2 point) const {
  // The determinant is 0 if the axes are flattened, and then no single point leads back.
  const float area = x.x * y.y - x.y * y.x;
  if (area == 0) return std::nullopt;
  const Vec2 from = point - origin;
  return Vec2(from.x * y.y - from.y * y.x, from.y * x.x - from.x * x.y) / area;
}

void Painter::Draw(const Sprite* sprite, const Rect& rect, Color colour, float turn) {
  Draw(sprite, state.place * Affine::Turned(rect.Centre(), turn), rect.Size(), colour, std::nullopt);
}

void Painter::DrawPart(const Sprite* sprite, Rect rect, Color colour, float fill, Image::FillMode mode) {
  using enum Image::FillMode;
  if (fill <= 0) return;
  if (mode == Circle)
    return Draw(sprite, state.place * Affine{.origin = rect.Centre()}, rect.Size(), colour, fill);
  if (fill >= 1) return Draw(sprite, rect, colour);

  // A partly filled bar is shorter, with round ends; any other sprite is cut off.
  const Drawing* drawing = DrawingOf(sprite);
  const bool isBar = drawing && IsElastic(*drawing);
  const int along = mode == Right || mode == Left ? 0 : 1;
  const Vec2 size = rect.Size();
  const float length = size[along] * fill;
  Rect part = rect;
  // Right and Up keep the lower end fixed, the other two the upper end.
  if (mode == Right || mode == Up) {
    part.max[along] = part.min[along] + length;
  } else {
    part.min[along] = part.max[along] - length;
  }
  if (const float cap = std::min(size.x, size.y);
      isBar && length < cap && drawing->shapes.front().round > 0) {
    // A bar that is too short for its round ends becomes a narrow ellipse, which fits into the round end of
    // its track.
    const float share = length / cap;
    // At its middle the ellipse is as high as the track's round end is there. For a bar 20 high
    // with length 5, share is 0.25 and the height factor 0.66, so it is 5 by about 13.
    Vec2 squeeze(std::sqrt(share * (2 - share))), whole = size;
    squeeze[along] = share;
    whole[along] = cap;
    const Affine squeezed{{squeeze.x, 0}, {0, squeeze.y}, part.Centre()};
    return Draw(sprite, state.place * squeezed, whole, colour, std::nullopt);
  }
  if (isBar) return Draw(sprite, part, colour);

  const State outer = state;
  // The sprite keeps its full size under a smaller clip, so it is cut and not squeezed. The
  // caller's state is put back afterwards.
  state.clip = Intersection(state.clip, state.place.Around(part));
  state.fade = 0;
  Draw(sprite, rect, colour);
  state = outer;
}

void Painter::Draw(const Sprite* sprite, const Affine& place, Vec2 size, Color colour,
                   std::optional<float> sweep) {
  if (const Drawing* drawing = DrawingOf(sprite)) return DrawShapes(*drawing, place, size, colour, sweep);
  const Quad quad{.edge = {0, 0, 0, sweep.value_or(1)},
                  .picture = {0, 1, 1, 0},
                  .kind = {kPicture, 0, sprite->texture->IsPremultiplied(), 0}};
  // The picture refers to the quad just added. If Push dropped it, the index would belong to
  // another quad.
  if (Push(quad, place, size / 2.0f, colour, colour)) {
    content_.pictures.push_back({content_.quads.size() - 1, sprite->texture});
  }
}

void Painter::DrawShapes(const Drawing& drawing, Affine place, Vec2 size, Color colour,
                         std::optional<float> sweep) {
  // What each side gains over the designed size: a drawing 100 wide drawn at 160 has 30 to spare.
  // A shape with grows 1 takes all of it, one with 0 keeps its size.
  Vec2 spare = (size - drawing.size) / 2.0f;
  if (drawing.isIcon) {
    // The smaller ratio keeps the proportions: an icon of 64 by 64 in 128 by 96 is scaled by 1.5.
    // The shapes then get nothing to spare.
    const float scale = std::min(size.x / drawing.size.x, size.y / drawing.size.y);
    place.x *= scale;
    place.y *= scale;
    spare = {};
  }
  for (const DrawnShape& shape : drawing.shapes) {
    const Vec2 half = shape.half + spare * shape.grows;
    Quad quad{.edge = {shape.round, shape.blur, shape.ring, sweep.value_or(1)},
              .kind = {static_cast<float>(shape.kind), 0, 0, 0}};
    float turn = shape.turn;
    if (shape.kind == DrawnShape::Kind::Box) {
      // Corners can't be rounder than half the box: a radius of 20 in a box 24 high becomes 12.
      const Vec2 limit = glm::min(half, shape.roundWithin + spare * shape.grows);
      quad.edge.x = std::min({shape.round, limit.x, limit.y});
    } else if (shape.kind == DrawnShape::Kind::Arc) {  // a partial arc is shorter, with round ends
      const float angle = shape.angle * sweep.value_or(1);
      // The turn grows with half the angle, so one end stays put while the other advances: 360
      // degrees at 0.25 gives an arc of 90, turned by 45.
      if (sweep) turn += angle / 2;
      // The arc is already shorter, so the sweep must not cut it again.
      quad.edge.w = 1;
      quad.kind.y = angle * kDegToRad / 2;
      quad.kind.z = shape.thick / 2;
    }
    Affine own = place * Affine::Turned(shape.at, -turn);
    // Added after the transform, because this shift is already in canvas space.
    if (shape.isTail) own.origin += state.tailShift;
    // The base of a button stays in place while the other shapes sink.
    Push(quad, own, half, Multiply(shape.top, colour), Multiply(shape.bottom, colour), !shape.isBase);
  }
}

void Painter::DrawLetter(char32_t letter, Vec2 pen, float size, Color colour, float thousandthsGrown) {
  constexpr float kRange = Glyphs::kSpread * 2;  // texels between the stored distances 0 and 1
  const Glyphs::Glyph& glyph = Glyphs::Current().Get(letter);
  const float scale = size / Glyphs::kSize;
  const Vec2 half = glyph.size * scale / 2.0f;
  // Growth is relative to the letter's size, so `size` cancels out of it; the next number, which
  // converts canvas units to stored distances, depends on it.
  const Quad quad{
      .edge = {0, 0, 0, 1},
      .picture = glyph.picture,
      .kind = {kGlyph, thousandthsGrown * Glyphs::kSize / 1000 / kRange, 1 / (scale * kRange), 0}};
  // The glyph's corner is its top left and y points up, so the centre is half a size right and
  // down.
  Push(quad, state.place * Affine{.origin = pen + glyph.corner * scale + Vec2(half.x, -half.y)}, half, colour,
       colour);
}

bool Painter::Push(Quad quad, const Affine& place, Vec2 half, Color top, Color bottom, bool sinks) {
  // Written as a negation so that sizes that are not a number are rejected too.
  if (!(half.x > 0 && half.y > 0) || std::max(top.a, bottom.a) <= 0) return false;
  // Blur reaches beyond the shape, so the bounds include it; otherwise a soft edge would vanish
  // while still partly in view.
  const Rect seen = Intersection(state.clip, place.Around({-half - quad.edge.y, half + quad.edge.y}));
  if (seen.min.x >= seen.max.x || seen.min.y >= seen.max.y) return false;

  quad.box = Vec4(sinks ? place.origin + state.sink : place.origin, half);
  quad.axes = Vec4(place.x, place.y);
  quad.clip = Vec4(state.clip.min, state.clip.max);
  // Replaces the 0 that the callers leave in this place.
  quad.kind.w = state.fade;
  Pack(Multiply(top, state.tint), quad.top);
  Pack(Multiply(bottom, state.tint), quad.bottom);
  content_.quads.push_back(quad);
  return true;
}

}  // namespace engine
