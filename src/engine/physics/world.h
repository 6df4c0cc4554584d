#pragma once

#include "engine/physics/contacts.h"
#include "engine/physics/layer_rules.h"
#include "engine/physics/proxy.h"

namespace engine::physics {

class Solver;

// All enabled colliders, in one tree of boxes that serves queries, contacts and characters. Only changes
// cause work, and the solver exists only once something is dynamic, so a scene at rest costs nothing.
class World {
 public:
  static World& Current();
  World();
  ~World();

  uint32_t NextId() { return nextId_++; }
  void MarkStale(Proxy& proxy);
  void Regroup(const SceneObject* object);  // call it after a body or capsule was added or removed
  void Remove(Proxy& proxy);
  void Redo(Proxy& proxy);  // makes the solver remove the collider and add it again
  void SetDynamic(Body& body, bool dynamic);
  void Remove(Body& body);
  void RetuneBodies();

  void Sync() {
    if (!stale_.empty()) MeasureStale();
  }
  void MakeSolver();  // does nothing if there is one
  bool PrepareSolver();
  void Step(float seconds);
  void Simulate(int steps, float seconds);

  // Calls `visit(Proxy&)` for all colliders on these layers whose box overlaps `box`, in no particular order.
  template <class Visit>
  void ForEachNear(const btDbvtVolume& box, LayerMask layers, Visit visit) const {
    ForEachReached([&](const btDbvtVolume& other) { return Intersect(box, other); }, layers, visit);
  }
  template <class Reaches, class Visit>
  void ForEachReached(Reaches reaches, LayerMask layers, Visit visit) const {
    auto leaf = [&](void* data) {
      Proxy& proxy = *static_cast<Proxy*>(data);
      if (layers & LayerBit(proxy.layer) && reaches(proxy.shape.Box())) visit(proxy);
    };
    WalkTree(tree_.m_root, reaches, leaf);
  }

  const LayerRules rules;
  Contacts contacts;
  Vec3 gravity{0, -9.85f, 0};
  float sleepThreshold = 0.005f;
  int solverIterations = 6;

 private:
  void MeasureStale();
  void Measure(Proxy& proxy);
  void FindCarrier(Proxy& proxy);
  void TakeOut(Proxy& proxy);
  void MarkChanged(Proxy& proxy);
  void WakeAround(const Proxy& proxy);

  btDbvt tree_;
  uint32_t nextId_ = 0;
  int unbalancedLeaves_ = 0;
  std::vector<Proxy*> stale_;
  std::vector<Proxy*> changed_;
  std::vector<Body*> dynamicBodies_;
  std::unique_ptr<Solver> solver_;
};

}  // namespace engine::physics
