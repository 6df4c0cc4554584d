/*
 * Cleans a floor by painting it and making the leaves within reach vanish. Sweep follows a nozzle
 * and SweepAll widens a ring over the whole floor; both work through Clean, until SweepAll sets
 * isClean_ and later calls do nothing.
 */
#include "level/work/collect_garbage/dusty_floor.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/routines/tween.h"

using engine::PaintBrush;

namespace {
constexpr float kSpreadSeconds = 0.7f;
constexpr float kSoftEdge = 0.15f;
constexpr float kLitterRadius = 0.35f;
constexpr float kWhirlHeight = 0.25f, kWhirlSeconds = 0.25f;
}  // namespace

DESCRIBED(DustyFloor);

void DustyFloor::OnStart() {
  if (const SceneObject* litter = Object()->FindChild("litter"))
    litter_.assign(litter->Children().begin(), litter->Children().end());
}

void DustyFloor::Clean(Vec3 middle, float radius, bool sucksIn) {
  PaintBrush& brush = *Need<PaintBrush>();
  brush.radius = radius;
  // Keeps the soft edge 0.15 wide at different radii: at 0.75 the softness is 0.2. The radius must
  // not be 0.
  brush.softness = kSoftEdge / radius;
  brush.Hit(middle);
  std::erase_if(litter_, [&](const Ref<SceneObject>& leaves) {
    if (Distance(leaves->Position(), middle) > radius + kLitterRadius) return false;
    engine::Tween::Jump(leaves, sucksIn ? middle : leaves->Position(), kWhirlHeight, kWhirlSeconds);
    engine::Tween::Scale(leaves, kZero, kWhirlSeconds).SetEase(engine::Ease::InQuad).OnComplete([leaves] {
      leaves->SetActive(false);
    });
    return true;
  });
}

void DustyFloor::Sweep(Vec3 place, float radius) {
  if (isClean_ || lastPlace_ == place) return;
  lastPlace_ = place;
  Clean({place.x, Object()->Position().y, place.z}, radius, true);
}

void DustyFloor::SweepAll(Vec3 from) {
  if (std::exchange(isClean_, true)) return;
  const Bounds floor = Need<engine::Renderer>()->WorldBounds();
  const Vec3 middle{from.x, floor.min.y, from.z};
  // The distance to the farthest corner. On a flat floor of 10 x 10, starting 2 beside the centre,
  // it is the length of (7, 5), about 8.6.
  const float farthest = Length(glm::abs(middle - floor.Centre()) + floor.Extents());
  const auto spread = [this, middle](float radius) { Clean(middle, radius, false); };
  engine::Tween::Float(this, [] { return 1.f; }, spread, farthest + kSoftEdge, kSpreadSeconds);
}
