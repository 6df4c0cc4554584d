#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>
#include <BulletDynamics/Dynamics/btDiscreteDynamicsWorld.h>

#include "engine/physics/proxy.h"

namespace engine::physics {

class World;

// Handles pairs of colliders in an order that doesn't depend on what happened before. Bullet can do that too,
// but allocates memory in every step.
class OrderedDispatcher : public btCollisionDispatcher {
 public:
  using btCollisionDispatcher::btCollisionDispatcher;

  void dispatchAllCollisionPairs(btOverlappingPairCache* cache, const btDispatcherInfo& info,
                                 btDispatcher*) override;

 private:
  std::vector<btBroadphasePair*> pairs_;
};

// Simulates dynamic bodies. It only knows solid colliders, and reports no contacts.
class Solver : private btOverlapFilterCallback {
 public:
  explicit Solver(const World& world);

  void Update(Proxy& solid);
  bool Update(Body& body);  // returns whether it is awake
  void Remove(Proxy& solid);
  void Remove(Body& body);

  void Step(float seconds, int iterations);
  static void ReadBack(Body& body);  // moves the body's object

 private:
  bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
  void AddObstacle(Proxy& solid);
  void Add(Body& body);
  void Tune(Body& body) const;

  const World& world_;
  btDefaultCollisionConfiguration configuration_;
  OrderedDispatcher dispatcher_{&configuration_};
  btDbvtBroadphase broadphase_;
  btSequentialImpulseConstraintSolver constraints_;
  btDiscreteDynamicsWorld dynamics_{&dispatcher_, &broadphase_, &constraints_, &configuration_};
};

constexpr float kSecondsToFallAsleep = 0.5f;

// Returns 0 for each locked axis and 1 for the others; `lockX` is kLockPositionX or kLockRotationX.
inline Vec3 FreeAxes(int locks, AxisLock lockX) {
  return {!(locks & lockX), !(locks & lockX << 1), !(locks & lockX << 2)};
}

}  // namespace engine::physics
