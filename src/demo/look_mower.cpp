/*
 * Cuts the lawn along the mower's path, throws clippings while there is long grass ahead, and lets
 * the grass grow back after each lap of the worker. The lawn's mask is the shared state: the brush
 * paints it, and IsLongAt reads it.
 */
#include "demo/look_mower.h"

#include "demo/look_stroller.h"
#include "engine/assets/describe.h"
#include "engine/painting/paint_brush.h"
#include "engine/painting/paintable.h"
#include "engine/particles/particle_emitter.h"

namespace {
constexpr float kLookAhead = 0.15f;  // how far in front of the blade the grass is checked
constexpr float kGrowSeconds = 1.5f;
}  // namespace

void LookMower::Describe(Type<LookMower>& type) {
  type.Fields<&LookMower::worker, &LookMower::lawn, &LookMower::regrowth>();
}
DESCRIBED(LookMower);

// Projects the point onto the mask. Points outside it count as short, and an alpha below 0.5 means
// long grass.
bool LookMower::IsLongAt(Vec3 point) const {
  const engine::MaskFrame frame = lawn->Need<engine::Renderer>()->GetMaskFrame();
  const Vec2 share{dot(frame.RowU(), engine::Vec4(point, 1)), dot(frame.RowV(), engine::Vec4(point, 1))};
  if (share != glm::clamp(share, 0.f, 1.f)) return false;
  const glm::ivec2 texel(share * Vec2(lawn->Mask()->Size()));
  return lawn->Mask()->Pixel(texel.x, texel.y).a < 0.5f;
}

void LookMower::OnLateFrame() {
  // A new lap starts 1.5 seconds of regrowth, during which the brush hits in every frame.
  if (laps_ != worker->Laps()) growsFor_ = kGrowSeconds;
  laps_ = worker->Laps();
  if (growsFor_ > 0) {
    growsFor_ -= Time::FrameSeconds();
    regrowth->Hit(regrowth->Object()->Position());
  }

  auto* blade = Need<engine::PaintBrush>();
  auto* clippings = NeedInChildren<engine::ParticleEmitter>();
  const Vec3 here = Flat(Object()->Position());
  // Checks beyond the blade's radius, as the grass under the blade is already cut.
  if (IsLongAt(here + worker->Object()->Forward() * (blade->radius + kLookAhead))) {
    clippings->Play();
  } else {
    clippings->Stop();
  }
  // The first frame has no earlier position, so the line is just a point.
  blade->HitLine(lastCut_.value_or(here), here);
  lastCut_ = here;
}
