#include "engine/physics/world.h"

#include "engine/physics/character_capsule.h"
#include "engine/physics/solver.h"
#include "engine/scene/drawn_place.h"
#include "engine/scene/per_run.h"

namespace engine::physics {
namespace {

constexpr float kRoomToMove = 0.2f;  // margin around moving boxes, so that most steps don't change the tree
constexpr int kLeavesWorthBalancing = 32;
constexpr float kWakingReach = 0.05f;
constexpr int kMinSettlingIterations = 4;  // with fewer, heaps sink into themselves during long steps

PerRun<World> world;

bool IsFinite(const Collider::Form& form) {
  return std::isfinite(glm::dot(form.centre + form.size.halfSize, kOne) + form.rotation.w);
}

}  // namespace

World& World::Current() { return *world; }
World::World() = default;
World::~World() = default;

void World::MarkStale(Proxy& proxy) {
  if (!std::exchange(proxy.stale, true)) stale_.push_back(&proxy);
}

void World::MarkChanged(Proxy& proxy) {
  if (!std::exchange(proxy.changed, true)) changed_.push_back(&proxy);
}

void World::Regroup(const SceneObject* object) {
  for (Component* component : object->Components()) {
    if (auto* collider = dynamic_cast<Collider*>(component); collider && collider->IsActive()) {
      collider->OnParentChanged();
    }
  }
  for (const SceneObject* child : object->Children()) Regroup(child);
}

void World::Remove(Proxy& proxy) {
  TakeOut(proxy);
  if (std::exchange(proxy.stale, false)) std::erase(stale_, &proxy);
}

void World::TakeOut(Proxy& proxy) {
  if (!proxy.IsIn()) return;
  Redo(proxy);
  contacts.End(proxy);
  tree_.remove(std::exchange(proxy.leaf, nullptr));
  if (Body* body = std::exchange(proxy.body, nullptr)) std::erase(body->members, &proxy);
  if (std::exchange(proxy.changed, false)) std::erase(changed_, &proxy);
  proxy.moved = false;
  proxy.regroup = true;
}

// Removes the collider from the solver, which adds it again before its next step. Otherwise its old
// contacts would still hold up other bodies.
void World::Redo(Proxy& proxy) {
  if (!proxy.IsIn()) return;
  MarkChanged(proxy);
  if (!solver_ || proxy.trigger) return;
  WakeAround(proxy);
  solver_->Remove(proxy);
  if (proxy.body) solver_->Remove(*proxy.body);
}

// Wakes sleeping bodies near a collider that has changed. Otherwise they would hang in the air when their
// support is gone, and ignore what is moved into them.
void World::WakeAround(const Proxy& proxy) {
  if (dynamicBodies_.empty() || proxy.trigger) return;
  btDbvtVolume box = proxy.shape.Box();
  box.Expand({kWakingReach, kWakingReach, kWakingReach});
  ForEachNear(box, proxy.character ? rules.StopsCharacter(proxy.layer) : rules.CollidingWith(proxy.layer),
              [](Proxy& other) {
                if (other.IsDynamic()) other.body->woken = true;
              });
}

void World::SetDynamic(Body& body, bool dynamic) {
  if (body.dynamic == dynamic) return;
  for (Proxy* member : body.members) {
    Redo(*member);
    MarkStale(*member);  // a mesh collider may change shape: it is always convex on a dynamic body
  }
  if (solver_) solver_->Remove(body);
  body.dynamic = dynamic;
  if (dynamic) {
    dynamicBodies_.push_back(&body);
  } else {
    std::erase(dynamicBodies_, &body);
    body.velocity = body.angularVelocity = kZero;
  }
}

void World::Remove(Body& body) {
  SetDynamic(body, false);
  for (Proxy* member : body.members) {
    Redo(*member);
    member->body = nullptr;
    member->regroup = true;
    MarkStale(*member);
  }
  body.members.clear();
}

void World::RetuneBodies() {
  for (Body* body : dynamicBodies_) body->retuned = true;
}

void World::MeasureStale() {
  for (Proxy* proxy : stale_) {
    proxy->stale = false;
    Measure(*proxy);
  }
  stale_.clear();
  // Rebalances the tree, which becomes lopsided when colliders are added in the order of a grid.
  if (unbalancedLeaves_ >= kLeavesWorthBalancing)
    tree_.optimizeIncremental(std::exchange(unbalancedLeaves_, 0));
}

void World::Measure(Proxy& proxy) {
  const Collider& collider = proxy.collider;
  const std::optional<Collider::Form> form = collider.Measure();
  if (!form || !IsFinite(*form)) return TakeOut(proxy);

  const bool appears = !proxy.IsIn();
  const bool resized = appears || !form->size.IsNearly(proxy.shape.Size());
  const bool placed = resized || !proxy.shape.StandsAt(form->centre, form->rotation);
  if (resized || proxy.layer != collider.Object()->Layer() || proxy.trigger != collider.IsTrigger()) {
    Redo(proxy);
    proxy.layer = collider.Object()->Layer();
    proxy.trigger = collider.IsTrigger();
    if (proxy.body && solver_ && !proxy.trigger) solver_->Remove(*proxy.body);
  } else if (placed && !proxy.IsDynamic()) {
    WakeAround(proxy);
  }

  if (resized) proxy.shape.Resize(form->size);
  if (placed) {
    proxy.shape.Place(form->centre, form->rotation);
    btDbvtVolume box = proxy.shape.Box();
    if (appears) {
      proxy.leaf = tree_.insert(box, &proxy);
      ++unbalancedLeaves_;
    } else {
      tree_.update(proxy.leaf, box, kRoomToMove);
      proxy.moved = true;
    }
    MarkChanged(proxy);
  }
  if (std::exchange(proxy.regroup, false)) FindCarrier(proxy);
}

void World::FindCarrier(Proxy& proxy) {
  const SceneObject* object = proxy.collider.Object();
  const CharacterCapsule* capsule = object->GetInParents<CharacterCapsule>();
  const RigidBody* rigidBody = proxy.collider.Body();
  proxy.character = capsule == &proxy.collider;

  Body* body = rigidBody ? &rigidBody->State() : nullptr;
  const SceneObject* carrier = rigidBody ? rigidBody->Object() : capsule ? capsule->Object() : nullptr;
  if (body == proxy.body && carrier == proxy.carrier) return;
  Redo(proxy);
  if (proxy.body) std::erase(proxy.body->members, &proxy);
  if (body) body->members.push_back(&proxy);
  proxy.body = body;
  proxy.carrier = carrier;
  if (body && solver_ && !proxy.trigger) solver_->Remove(*body);
}

void World::MakeSolver() {
  if (solver_) return;
  Sync();
  solver_ = std::make_unique<Solver>(*this);
  ForEachReached([](const btDbvtVolume&) { return true; }, kAllLayers,
                 [&](Proxy& proxy) { MarkChanged(proxy); });
  // Sorts the colliders, because the tree's order depends on addresses, and the order affects the solver's
  // results.
  std::ranges::sort(changed_, {}, &Proxy::id);
}

// Tells the solver what has changed. Returns false if no body is awake.
bool World::PrepareSolver() {
  Sync();
  if (!solver_ && dynamicBodies_.empty()) return false;
  MakeSolver();
  for (Proxy* proxy : changed_) {
    if (proxy->trigger) continue;
    solver_->Update(*proxy);
    if (!proxy->IsDynamic()) WakeAround(*proxy);
  }
  bool anyAwake = false;
  for (Body* body : dynamicBodies_) anyAwake |= solver_->Update(*body);
  return anyAwake;
}

void World::Step(float seconds) {
  if (PrepareSolver()) {
    solver_->Step(seconds, solverIterations);
    for (Body* body : dynamicBodies_) {
      if (!body->simulated->isActive()) {
        body->velocity = body->angularVelocity = kZero;
        continue;
      }
      const InterpolatedMove move(body->component.Object());
      Solver::ReadBack(*body);
    }
    Sync();
  }

  contacts.Find(changed_, *this);
  for (Proxy* proxy : changed_) proxy->changed = proxy->moved = false;
  changed_.clear();
  contacts.Dispatch();
}

void World::Simulate(int steps, float seconds) {
  if (!PrepareSolver()) return;
  const auto rests = [](const Body* body) { return body->component.IsSleeping(); };
  for (int step = 0; step < steps && !std::ranges::all_of(dynamicBodies_, rests); ++step) {
    solver_->Step(seconds, std::max(solverIterations, kMinSettlingIterations));
  }
  for (Body* body : dynamicBodies_) Solver::ReadBack(*body);
}

}  // namespace engine::physics
