/*
 * Turns an object's pose and box into the footprint cut out of the ground. Changes only queue the
 * obstacle; the registry calls Measure later, so changes in between cost one measurement. OnEnable
 * must add it before queueing it, since the footprint is filed under the index that Add gives.
 */
#include "engine/navigation/nav_obstacle.h"

#include "engine/assets/describe.h"
#include "engine/navigation/registry.h"
#include "engine/physics/collider.h"

namespace engine {

using navigation::Registry;

Vec3 NavObstacle::Size() const {
  if (size_) return *size_;
  const BoxCollider* box = Get<BoxCollider>();
  return box ? box->Size() : kOne;
}

Vec3 NavObstacle::Centre() const {
  if (centre_) return *centre_;
  const BoxCollider* box = Get<BoxCollider>();
  // A size set by hand doesn't take the collider's centre: the box then sits on the object's
  // origin.
  return box && !size_ ? box->Centre() : kZero;
}

void NavObstacle::SetSize(Vec3 size) {
  size_ = size;
  Changed();
}

void NavObstacle::SetCentre(Vec3 centre) {
  centre_ = centre;
  Changed();
}

void NavObstacle::OnEnable() {
  Registry::Current().Add(*this);
  Changed();
}

void NavObstacle::OnDisable() { Registry::Current().Remove(*this); }
void NavObstacle::OnMoved() { Registry::Current().Watch(*this); }

void NavObstacle::Changed() {
  // With no earlier cut on record, the registry won't hold this change back.
  carvedAt_.reset();
  if (IsActive()) Registry::Current().Watch(*this);
}

navigation::Footprint NavObstacle::Measure() const {
  constexpr float kMinThickness = 0.01f;  // so that a completely flat wall still blocks
  const Vec3 centre = Object()->ToWorld(Centre());
  const Vec3 half = glm::max(glm::abs(Size() * Object()->WorldScale()), kMinThickness) / 2.0f;
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    // The bits of i choose the signs: 5 is binary 101, so +x, -y, +z.
    corners[i] =
        centre + Object()->Rotation() * (half * Vec3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1));
  }
  return navigation::Footprint::OfBox(corners);
}

void NavObstacle::Describe(Type<NavObstacle>& type) {
  type.Fields<&NavObstacle::size_, &NavObstacle::centre_>();
}
DESCRIBED(NavObstacle);

}  // namespace engine
