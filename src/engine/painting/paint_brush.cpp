#include "engine/painting/paint_brush.h"

#include "engine/assets/describe.h"
#include "engine/painting/paintable.h"
#include "engine/painting/stamp.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {

// Mowing in this direction leaves a light stripe, and mowing in the opposite direction a dark one. The
// direction is diagonal, so that lanes along x and along z both show.
constexpr Vec3 kLightHeading{0.8f, 0, 0.6f};
constexpr float kStripeContrast = 0.85f;  // makes lanes along x and along z fully light or fully dark
constexpr float kShortestHeading = 0.02f;

}  // namespace

void PaintBrush::HitLine(Vec3 from, Vec3 to, Quat rotation) {
  ReadLayerNames();
  if (!lastHit_) lastHit_ = from;
  if (const Vec3 heading = Flat(to - *lastHit_); Length(heading) >= kShortestHeading) {
    stripe_ = Clamp01(0.5f + glm::dot(Normalise(heading), kLightHeading) * kStripeContrast);
    lastHit_ = to;
  }

  const Quat turn = Euler(0, -angle, 0);
  const Stamp stamp{.from = from,
                    .to = to,
                    .shape = shape,
                    .radii = glm::abs(scale) * radius,
                    .rotation = shape == BrushShape::Box ? rotation * turn : turn,
                    .softness = softness,
                    .color = blend == PaintBlend::Mow ? Color{1, stripe_, 1, 1} : color,
                    .opacity = opacity,
                    .blend = blend};
  const Bounds reach = stamp.Reach();
  for (Paintable* paintable : ActiveList<Paintable>::All()) {
    const Renderer* renderer = paintable->Get<Renderer>();
    if (renderer && (layers & LayerBit(paintable->Object()->Layer())) &&
        reach.Intersects(renderer->WorldBounds())) {
      stamp.Onto(*paintable->Mask(), renderer->GetMaskFrame(), paintable->limit.get());
    }
  }
}

void PaintBrush::CopySettings(const PaintBrush& other) {
  shape = other.shape;
  radius = other.radius;
  scale = other.scale;
  angle = other.angle;
  softness = other.softness;
  color = other.color;
  opacity = other.opacity;
  blend = other.blend;
  layers = other.layers;
  layerNames_ = other.layerNames_;  // not yet in `layers` if `other` is on a tool that was never shown
  ReadLayerNames();
}

void PaintBrush::ReadLayerNames() {
  if (!layerNames_.empty()) layers = 0;
  for (const std::string& name : std::exchange(layerNames_, {})) layers |= MaskOf({name});
}

void PaintBrush::Describe(Type<PaintBrush>& type) {
  type.Fields<&PaintBrush::shape, &PaintBrush::radius, &PaintBrush::scale, &PaintBrush::angle,
              &PaintBrush::softness, &PaintBrush::color, &PaintBrush::opacity, &PaintBrush::blend>();
  type.Field("layerMask", &PaintBrush::layers);
  type.Field("layers", &PaintBrush::layerNames_);
}
DESCRIBED(PaintBrush);

}  // namespace engine
