#include "level/work/collect_garbage/dusty_floor.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/paint_brush.h"
#include "engine/routines/tween.h"

using engine::PaintBrush;

namespace {
constexpr float kSpreadSeconds = 0.7f;
constexpr float kSoftEdge = 0.15f;
}  // namespace

DESCRIBED(DustyFloor);

void DustyFloor::Sweep(Vec3 place, float radius) {
  if (isClean_ || std::exchange(lastPlace_, place) == place) return;
  PaintBrush& brush = *Need<PaintBrush>();
  brush.radius = radius;
  brush.softness = kSoftEdge / radius;
  brush.Hit({place.x, Object()->Position().y, place.z});
}

void DustyFloor::SweepAll(Vec3 from) {
  if (std::exchange(isClean_, true)) return;
  const Bounds floor = Need<engine::Renderer>()->WorldBounds();
  const Vec3 middle{from.x, floor.min.y, from.z};
  const float farthest = Length(glm::abs(middle - floor.Centre()) + floor.Extents());
  const auto spread = [brush = Ref(Need<PaintBrush>()), middle](float radius) {
    brush->radius = radius;
    brush->softness = kSoftEdge / radius;
    brush->Hit(middle);
  };
  engine::Tween::Float(this, [] { return 1.f; }, spread, farthest + kSoftEdge, kSpreadSeconds);
}
