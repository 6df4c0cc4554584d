#pragma once

#include <optional>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/scene/project.h"

namespace engine {

struct RaycastHit {
  Collider* collider;
  SceneObject* object;  // the collider's own
  Vec3 point;
  Vec3 normal;
  float distance;
};

// Every query and step sees objects and colliders as they are at the call. Which layers meet stands in
// content/physics.json; the length of a step is Time::Step().
class Physics {
 public:
  static constexpr float kAnyLength = 100000;

  // The nearest hit, triggers included. A ray doesn't hit what it starts in.
  static std::optional<RaycastHit> Raycast(const Ray& ray, float length = kAnyLength,
                                           LayerMask layers = kAllLayers);

  // Replace the content of `found` with all that reach in, triggers included, in the order in which they
  // first took part. Keep the vector and they allocate nothing. True when there is any.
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

  static void PushTransforms();           // does now what the next query or step would do first
  static void PrepareForDynamicBodies();  // while a scene loads, or the first one stalls its frame

  // Lets dynamic bodies fall for so many steps inside the call, without callbacks. The next regular step
  // reports the contacts that they end up in.
  static void Simulate(int steps, float stepSeconds);
};

namespace detail {
void StepPhysics();  // after OnPhysicsStep: simulation, then contacts
}  // namespace detail

}  // namespace engine
