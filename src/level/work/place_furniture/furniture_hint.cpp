#include "level/work/place_furniture/furniture_hint.h"

#include "engine/assets/describe.h"
#include "engine/graphics/ground.h"
#include "engine/physics/collider.h"

namespace {
constexpr float kSmallestSide = 0.75f;  // so that even a lantern's mark is easy to see
}

DESCRIBED(FurnitureHint);

void FurnitureHint::OnStart() {
  const SceneObject* slot = Object()->Parent();
  const SceneObject* piece = slot ? slot->FindChild("家具") : nullptr;
  const auto* box = piece ? piece->Get<engine::BoxCollider>() : nullptr;  // a rug has no collider
  const Vec3 sides = box ? box->Size() * piece->WorldScale() : Object()->WorldScale();

  auto* mark = NeedInChildren<engine::GroundMark>();
  mark->Object()->SetLocalScale(kOne / mark->Object()->Parent()->WorldScale());
  mark->size = glm::max(Vec2(sides.x, sides.z), kSmallestSide);
}
