/*
 * Makes the mask of a surface on demand, hands it to the object's own material and paints the
 * strokes that belong to the start. Mask() is the way to the texture for clearing and counting
 * too, so both work before the first frame. Brushes find a surface through the active list, which
 * it joins when enabled and leaves when disabled.
 */
#include "engine/painting/paintable.h"

#include "engine/assets/describe.h"
#include "engine/painting/stamp.h"
#include "engine/scene/active_list.h"

namespace engine {
namespace {
constexpr float kStrokeEdge = 0.1f;  // world units
}

const std::shared_ptr<Texture>& Paintable::Mask() {
  if (mask_) return mask_;
  mask_ = std::make_shared<Texture>(size, size, startColor);
  Renderer* renderer = Get<Renderer>();
  // Without a renderer there is no world frame to place strokes in, so the mask stays plain.
  if (!renderer) return mask_;
  renderer->OwnMaterial()->SetTexture(slot, mask_);

  const MaskFrame frame = renderer->GetMaskFrame();
  for (const Stroke& stroke : strokes) {
    // Softness is a share of the radius, so the division keeps the edge equally wide for every
    // stroke: a reach of 0.5 gives 0.2, which is 0.1 units again. A start colour that isn't opaque
    // gains alpha under the strokes, an opaque one loses it.
    const Stamp stamp{.from = {stroke.from.x, frame.corner.y, stroke.from.y},
                      .to = {stroke.to.x, frame.corner.y, stroke.to.y},
                      .radii = Vec3(stroke.reach),
                      .softness = kStrokeEdge / stroke.reach,
                      .color = {1, stroke.stripe, 1, 1},
                      .blend = startColor.a < 1 ? PaintBlend::Mow : PaintBlend::Erase};
    stamp.Onto(*mask_, frame, limit.get());
  }
  return mask_;
}

void Paintable::Clear() { Mask()->Fill(startColor); }

Paintable::Counts Paintable::Count(float threshold) {
  // Rounded up, so that a texel just below the threshold doesn't count: 0.5 gives 127.5 and so
  // 128.
  const int least = CeilToInt(threshold * 255);
  Counts counts;
  for (const Texel texel : Mask()->Texels()) {
    counts.total++;
    counts.r += texel.r >= least;
    counts.g += texel.g >= least;
    counts.b += texel.b >= least;
    counts.a += texel.a >= least;
  }
  return counts;
}

void Paintable::OnEnable() { ActiveList<Paintable>::Add(this); }

void Paintable::OnDisable() { ActiveList<Paintable>::Remove(this); }

void Paintable::Stroke::Describe(Type<Stroke>& type) {
  type.Fields<&Stroke::from, &Stroke::to, &Stroke::reach, &Stroke::stripe>();
}
DESCRIBED(Paintable::Stroke);

void Paintable::Describe(Type<Paintable>& type) {
  type.Fields<&Paintable::slot, &Paintable::startColor, &Paintable::size, &Paintable::strokes,
              &Paintable::limit>();
}
DESCRIBED(Paintable);

Paintable* MakePaintable(SceneObject* object, std::string slot, Color startColor) {
  Paintable* paintable = object->Get<Paintable>();
  if (!paintable) {
    paintable = object->Add<Paintable>();
    paintable->slot = std::move(slot);
    paintable->startColor = startColor;
  }
  paintable->Mask();  // creates it now instead of in OnStart
  return paintable;
}

}  // namespace engine
