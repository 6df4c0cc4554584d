/*
 * Answers ray and overlap queries and passes settings and steps on to the current World. A query
 * first synchronises the world, then lets it pick candidates by box and layer, and finally tests
 * the exact shape of each candidate.
 */
#include "engine/physics/physics.h"

#include "engine/physics/world.h"
#include "engine/scene/time.h"

namespace engine {
namespace {

using physics::FromBullet;
using physics::Proxy;
using physics::ToBullet;
using physics::World;

World& SyncedWorld() {
  World& world = World::Current();
  world.Sync();
  return world;
}

template <class Touches>
bool Overlap(const btDbvtVolume& box, LayerMask layers, std::vector<Collider*>& found, Touches touches) {
  found.clear();
  SyncedWorld().ForEachNear(box, layers, [&](Proxy& proxy) {
    if (touches(proxy.shape)) found.push_back(&proxy.collider);
  });
  // Sorted by id, so the result doesn't depend on the order in which the candidates were visited.
  std::ranges::sort(found, {}, [](const Collider* collider) { return collider->Proxy()->id; });
  return !found.empty();
}

bool RayReaches(const Ray& ray, float length, const btDbvtVolume& box) {
  // The ray is inside the box between `enter` and `leave`. For a ray from 0 along +x and a box
  // from x = 2 to 4, they become 2 and 4; with a length of 1, `leave` stays 1 and the box is
  // missed.
  float enter = 0, leave = length;
  for (int axis = 0; axis < 3; ++axis) {
    const float low = box.Mins()[axis] - ray.origin[axis], high = box.Maxs()[axis] - ray.origin[axis];
    const float along = ray.direction[axis];
    if (along == 0) {
      // For a ray parallel to these sides, dividing by `along` is impossible; it misses unless it
      // starts between them.
      if (low > 0 || high < 0) return false;
      continue;
    }
    enter = std::max(enter, (along > 0 ? low : high) / along);
    leave = std::min(leave, (along > 0 ? high : low) / along);
  }
  return enter <= leave;
}

}  // namespace

std::optional<RaycastHit> Physics::Raycast(const Ray& ray, float length, LayerMask layers) {
  constexpr float kRounding = 0.001f;
  const Ray unit{ray.origin, Normalise(ray.direction)};
  length = std::min(length, kAnyLength);
  // The negated comparisons also reject NaN.
  if (!(length > 0) || !(Length(unit.direction) > 0)) return {};

  std::optional<RaycastHit> nearest;
  const auto reaches = [&](const btDbvtVolume& box) {
    // Boxes beyond the nearest hit are skipped. The slack lets a shape at the same distance
    // through, so that the lower id can win.
    return RayReaches(unit, nearest ? nearest->distance + kRounding : length, box);
  };
  SyncedWorld().ForEachReached(reaches, layers, [&](Proxy& proxy) {
    // Cast no farther than the shape's far side, because long rays give less precise results.
    const btDbvtVolume& box = proxy.shape.Box();
    // With the box's centre 10 away and half extents of (1, 2, 2), the ray is cut to 10 + 3 +
    // 0.001.
    const float reach = std::min(
        length, Distance(unit.origin, FromBullet(box.Center())) + box.Extents().length() + kRounding);
    const auto hit = proxy.shape.Raycast(ToBullet(unit.origin), ToBullet(unit.At(reach)));
    if (!hit) return;
    // The fraction refers to the shortened ray.
    const float distance = hit->fraction * reach;
    if (!nearest ||
        std::pair(distance, proxy.id) < std::pair(nearest->distance, nearest->collider->Proxy()->id)) {
      nearest = {&proxy.collider, proxy.collider.Object(), unit.At(distance),
                 Normalise(FromBullet(hit->normal)), distance};
    }
  });
  return nearest;
}

bool Physics::OverlapSphere(Vec3 centre, float radius, std::vector<Collider*>& found, LayerMask layers) {
  const btVector3 middle = ToBullet(centre);
  return Overlap(btDbvtVolume::FromCR(middle, radius), layers, found,
                 [&](const physics::Shape& shape) { return shape.TouchesSphere(middle, radius); });
}

bool Physics::OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, std::vector<Collider*>& found,
                         LayerMask layers) {
  const physics::Shape box({.halfSize = glm::abs(halfSize)}, centre, rotation);
  return Overlap(box.Box(), layers, found,
                 [&](const physics::Shape& shape) { return shape.Touches(box, 0); });
}

// Collide indexes its table with `a`, so `a` must have a bit first; `b` is just turned into one.
bool Physics::LayersCollide(int a, int b) { return LayerBit(a) && World::Current().rules.Collide(a, b); }

Vec3 Physics::Gravity() { return World::Current().gravity; }
float Physics::SleepThreshold() { return World::Current().sleepThreshold; }
int Physics::SolverIterations() { return World::Current().solverIterations; }

void Physics::SetGravity(Vec3 gravity) {
  World& world = World::Current();
  if (world.gravity == gravity) return;
  world.gravity = gravity;
  world.RetuneBodies();
}

void Physics::SetSleepThreshold(float threshold) {
  World::Current().sleepThreshold = threshold;
  World::Current().RetuneBodies();
}

void Physics::SetSolverIterations(int iterations) {
  World::Current().solverIterations = std::max(iterations, 1);
}

void Physics::PushTransforms() { World::Current().Sync(); }

void Physics::PrepareForDynamicBodies() {
  World::Current().MakeSolver();
  World::Current().PrepareSolver();
}

void Physics::Simulate(int steps, float stepSeconds) {
  // A step of zero, a negative one or NaN does nothing.
  if (stepSeconds > 0) World::Current().Simulate(steps, stepSeconds);
}

void detail::StepPhysics() { World::Current().Step(Time::StepSeconds()); }

}  // namespace engine
