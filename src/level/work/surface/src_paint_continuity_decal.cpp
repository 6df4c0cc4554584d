/*
 * Paints the trail of a moving tool by striking a line with every enabled brush from the previous
 * stored position to the current one. If the tool jumps, UpdatePosition has to run before the next
 * Decal, or the jump itself is painted.
 */
#include "level/work/surface/src_paint_continuity_decal.h"

#include "engine/assets/describe.h"
#include "engine/painting/paint_brush.h"

using engine::PaintBrush;

void Src_PaintContinuityDecal::Decal() {
  const Vec3 curPosition = Object()->Position();
  const Vec3 from = lastPosition;
  // Stored even during a preview, so that the first real stroke afterwards starts here and not
  // where the preview began.
  lastPosition = curPosition;
  if (preview) return;
  // The search repeats while no brush is found. Brushes added later are missed until ClearHitCache
  // or SetRoot empties the list.
  if (hitCache.empty()) {
    for (PaintBrush* brush : (root ? root.Get() : Object())->GetAll<PaintBrush>()) hitCache.push_back(brush);
  }
  for (PaintBrush* brush : hitCache) {
    if (brush && brush->IsEnabled()) brush->HitLine(from, curPosition, LookRotation(kDown, kUp));
  }
}

void Src_PaintContinuityDecal::UpdatePosition() { lastPosition = Object()->Position(); }

void Src_PaintContinuityDecal::SetRoot(SceneObject* object) {
  ClearHitCache();
  root = object;
}

void Src_PaintContinuityDecal::Describe(Type<Src_PaintContinuityDecal>& type) {
  type.Fields<&Src_PaintContinuityDecal::preview, &Src_PaintContinuityDecal::priority,
              &Src_PaintContinuityDecal::root>();
}
DESCRIBED(Src_PaintContinuityDecal);
