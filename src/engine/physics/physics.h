#pragma once

#include <optional>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/scene/project.h"

namespace engine {

struct RaycastHit {
  Collider* collider;
  SceneObject* object;  // the collider's object
  Vec3 point;
  Vec3 normal;
  float distance;
};

// Every query and step sees objects and colliders as they are at that moment. content/physics.json says which
// layers collide; the length of a step is Time::StepSeconds().
class Physics {
 public:
  static constexpr float kAnyLength = 100000;

  // Returns the nearest hit, triggers included. A ray doesn't hit a collider that it starts in.
  static std::optional<RaycastHit> Raycast(const Ray& ray, float length = kAnyLength,
                                           LayerMask layers = kAllLayers);

  // Replace the content of `found` with all overlapping colliders, triggers included, in the order they were
  // first enabled, and return whether there are any. Reuse the vector, and nothing is allocated.
  static bool OverlapSphere(Vec3 centre, float radius, std::vector<Collider*>& found,
                            LayerMask layers = kAllLayers);
  static bool OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, std::vector<Collider*>& found,
                         LayerMask layers = kAllLayers);

  static bool LayersCollide(int a, int b);

  static Vec3 Gravity();
  static void SetGravity(Vec3 gravity);
  static float SleepThreshold();  // energy per unit of mass below which a body comes to rest
  static void SetSleepThreshold(float threshold);
  static int SolverIterations();
  static void SetSolverIterations(int iterations);

  static void PushTransforms();           // updates moved colliders now, not in the next query or step
  static void PrepareForDynamicBodies();  // call it during loading, or the first dynamic body stalls a frame

  // Simulates dynamic bodies for `steps` steps within the call, without callbacks. The next regular step
  // reports which colliders touch after that.
  static void Simulate(int steps, float stepSeconds);
};

namespace detail {
void StepPhysics();  // after OnPhysicsStep: simulation, then contacts
}  // namespace detail

}  // namespace engine
