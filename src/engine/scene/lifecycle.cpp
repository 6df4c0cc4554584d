#include "engine/scene/lifecycle.h"

#include <array>

#include "engine/scene/per_run.h"

namespace engine {
namespace {

// The first callbacks in ENGINE_CALLBACKS, up to OnQuit, each have a list of listeners, in the order they
// woke.
constexpr int kListedCallbacks = static_cast<int>(Callback::OnQuit) + 1;

}  // namespace

struct Lifecycle::State {
  std::vector<SceneObject*> sceneRoots;
  std::vector<SceneObject*> keptRoots;
  std::array<std::vector<Component*>, kListedCallbacks> listeners;
  uint32_t listsWithDead = 0;
  std::vector<Ref<Component>> awaitingStart;
  size_t nextStart = 0;
  // Components that may have to be woken, enabled or disabled. This is a stack, because their callbacks may
  // activate or deactivate other objects.
  std::vector<Component*> unsettled;
  std::vector<Ref<SceneObject>> objectsToDestroy;
  std::vector<Ref<Component>> componentsToDestroy;
  std::vector<SceneObject*> objectsToFree;
  std::vector<Component*> componentsToFree;
  bool sceneIsEnding = false;
  bool finalSweepIsScheduled = false;

  // Frees the last objects when the run ends. Freeing them may destroy further objects, which needs all of
  // this state, so the destructor would be too late.
  void ScheduleFinalSweep() {
    if (std::exchange(finalSweepIsScheduled, true)) return;
    const auto sweep = [](void* self) {
      State& state = *static_cast<State*>(self);
      state.FreeDestroyed();
      state.finalSweepIsScheduled = false;
    };
    detail::AtRunEnd(sweep, this);
  }

  void FreeDestroyed() {
    // A destructor may release a template, which adds more objects to free.
    while (!componentsToFree.empty()) {
      Component* component = componentsToFree.back();
      componentsToFree.pop_back();
      delete component;
    }
    for (SceneObject* object : objectsToFree) delete object;
    objectsToFree.clear();
  }
};

Lifecycle::State& Lifecycle::Current() {
  static constinit PerRun<State> state;
  return *state;
}

std::vector<SceneObject*>& Lifecycle::RootsOf(const SceneObject* root) {
  return root->isKept_ ? Current().keptRoots : Current().sceneRoots;
}
const std::vector<SceneObject*>& Lifecycle::SceneRoots() { return Current().sceneRoots; }
const std::vector<SceneObject*>& Lifecycle::KeptRoots() { return Current().keptRoots; }

SceneObject* Lifecycle::CreateTemplateRoot() {
  auto* root = new SceneObject;
  root->isTemplate_ = true;
  return root;
}

// Switching on and off. First `active_` changes in the whole subtree, so that a parent's OnWake finds its
// children active. Then each component is woken, enabled or disabled according to the flags at that moment.

void Lifecycle::Refresh(SceneObject* object) {
  const bool aboveIsActive = object->parent_ ? object->parent_->active_ : !object->isTemplate_;
  const bool active = aboveIsActive && object->activeSelf_ && !object->dying_;
  if (active == object->active_) return;
  const std::vector<Component*>& unsettled = Current().unsettled;
  const size_t first = unsettled.size();
  Propagate(object, active);
  // OnHidden has to wait until all flags have changed: an animator resets its nodes in it, and must not
  // activate a node that is about to be hidden.
  if (!active) {
    for (size_t i = first; i < unsettled.size(); ++i) unsettled[i]->OnHidden();
  }
  SettleFrom(first);
}

void Lifecycle::Propagate(SceneObject* object, bool active) {
  object->active_ = active;
  std::vector<Component*>& unsettled = Current().unsettled;
  unsettled.insert(unsettled.end(), object->components_.begin(), object->components_.end());
  for (SceneObject* child : object->children_) {
    if (child->activeSelf_ && child->active_ != active) Propagate(child, active);
  }
}

void Lifecycle::SettleFrom(size_t first) {
  std::vector<Component*>& unsettled = Current().unsettled;
  for (size_t i = first, end = unsettled.size(); i < end; ++i) Settle(unsettled[i]);
  unsettled.resize(first);
}

void Lifecycle::Settle(Component* component) {
  SceneObject* object = component->object_;
  State& state = Current();
  const auto mayRun = [&] { return object->active_ && !component->dying_ && !object->dying_; };
  if (!object->active_) component->StopAllRoutines();
  if (mayRun() && !component->awake_ && !state.sceneIsEnding) Wake(component);

  const bool live = mayRun() && component->enabled_ && component->awake_;
  if (live == component->active_ || (live && state.sceneIsEnding)) return;
  component->active_ = live;
  if (live && !component->started_ && !component->awaitsStart_) {
    component->awaitsStart_ = true;
    state.awaitingStart.push_back(component);
  }
  Guarded(object, [&] {
    if (live) {
      component->OnEnable();
    } else {
      component->OnDisable();
    }
  });
}

void Lifecycle::Wake(Component* component) {
  State& state = Current();
  component->awake_ = true;
  for (int callback = 0; callback < kListedCallbacks; ++callback) {
    if (component->Overrides(static_cast<Callback>(callback))) state.listeners[callback].push_back(component);
  }
  // The component joins the queue for OnStart before it wakes, so that components it adds in OnWake start
  // later.
  component->awaitsStart_ = true;
  state.awaitingStart.push_back(component);
  Guarded(component->object_, [&] { component->OnWake(); });
}

void Component::SetEnabled(bool enabled) {
  if (enabled == enabled_) return;
  enabled_ = enabled;
  if (object_ && awake_) Lifecycle::Settle(this);
}

Component::~Component() { StopAllRoutines(); }

// The phases

void Lifecycle::RunStarts() {
  State& state = Current();
  while (state.nextStart < state.awaitingStart.size()) {
    Component* component = state.awaitingStart[state.nextStart++];
    if (!component) continue;
    component->awaitsStart_ = false;
    if (!component->active_) continue;
    component->started_ = true;
    Guarded(component->object_, [&] { component->OnStart(); });
  }
  state.awaitingStart.clear();
  state.nextStart = 0;
}

void Lifecycle::Run(Callback callback, void (Component::*phase)()) {
  const std::vector<Component*>& listeners = Current().listeners[static_cast<int>(callback)];
  for (size_t i = 0; i < listeners.size(); ++i) {
    Component* component = listeners[i];
    if (component->active_ && component->started_)
      Guarded(component->object_, [&] { (component->*phase)(); });
  }
}

void Lifecycle::RunPhysicsStep() { Run(Callback::OnPhysicsStep, &Component::OnPhysicsStep); }
void Lifecycle::RunFrame() { Run(Callback::OnFrame, &Component::OnFrame); }
void Lifecycle::RunLateFrame() { Run(Callback::OnLateFrame, &Component::OnLateFrame); }
void Lifecycle::RunDebugGui() { Run(Callback::OnDebugGui, &Component::OnDebugGui); }

void Lifecycle::RunPause(bool paused) {
  for (Component* component : std::vector(Current().listeners[static_cast<int>(Callback::OnPause)])) {
    if (component->IsAlive()) Guarded(component->object_, [&] { component->OnPause(paused); });
  }
}

void Lifecycle::RunQuit() {
  for (Component* component : std::vector(Current().listeners[static_cast<int>(Callback::OnQuit)])) {
    if (component->IsAlive()) Guarded(component->object_, [&] { component->OnQuit(); });
  }
}

// Destroying. First all components of the subtree are disabled, then all get OnDestroy, and only then do
// references to them become null. The memory is kept until the frame ends, for callers further up the stack.

void Destroy(SceneObject* object) {
  if (object) Lifecycle::Current().objectsToDestroy.push_back(object);
}

void Destroy(Component* component) {
  if (component) Lifecycle::Current().componentsToDestroy.push_back(component);
}

void DestroyNow(SceneObject* object) {
  if (object && !object->dying_) Lifecycle::Kill(object);
}

void DestroyNow(Component* component) {
  if (component) Lifecycle::Kill(component);
}

void Lifecycle::Kill(SceneObject* object) {
  std::vector<Component*>& unsettled = Current().unsettled;
  const size_t first = unsettled.size();
  MarkDying(object);
  const size_t end = unsettled.size();
  for (size_t i = first; i < end; ++i) Settle(unsettled[i]);
  for (size_t i = first; i < end; ++i) {
    Component* component = unsettled[i];
    const bool wasDying = component->dying_;
    component->dying_ = true;
    if (component->awake_ && !wasDying) Guarded(component->object_, [&] { component->OnDestroy(); });
  }
  unsettled.resize(first);
  if (!object->IsAlive()) return;  // a callback destroyed an ancestor
  object->Unlink();
  FreeLater(object);
}

void Lifecycle::MarkDying(SceneObject* object) {
  object->dying_ = true;
  object->active_ = false;
  std::vector<Component*>& unsettled = Current().unsettled;
  unsettled.insert(unsettled.end(), object->components_.begin(), object->components_.end());
  for (SceneObject* child : object->children_) MarkDying(child);
}

void Lifecycle::Kill(Component* component) {
  if (std::exchange(component->dying_, true)) return;
  Settle(component);
  if (component->awake_) Guarded(component->object_, [&] { component->OnDestroy(); });
  if (!component->IsAlive()) return;  // a callback destroyed its object
  std::erase(component->object_->components_, component);
  FreeLater(component);
}

void Lifecycle::FreeLater(SceneObject* object) {
  // Destroys the children that callbacks have added since MarkDying.
  for (size_t i = 0; i < object->children_.size();) {
    SceneObject* child = object->children_[i];
    if (child->dying_) {
      ++i;
    } else {
      Kill(child);
    }
  }
  object->Untrack();
  for (Component* component : object->components_) FreeLater(component);
  for (SceneObject* child : object->children_) FreeLater(child);
  object->components_.clear();
  object->children_.clear();
  Current().objectsToFree.push_back(object);
  Current().ScheduleFinalSweep();
}

void Lifecycle::FreeLater(Component* component) {
  State& state = Current();
  component->dying_ = true;
  component->Untrack();
  component->StopAllRoutines();
  if (component->awake_) state.listsWithDead |= component->class_->callbacks;
  state.componentsToFree.push_back(component);
  state.ScheduleFinalSweep();
}

void Lifecycle::DestroyDeferred() {
  State& state = Current();
  size_t components = 0, objects = 0;
  while (true) {  // OnDestroy may add to both lists
    if (components < state.componentsToDestroy.size()) {
      DestroyNow(state.componentsToDestroy[components++].Get());
    } else if (objects < state.objectsToDestroy.size()) {
      DestroyNow(state.objectsToDestroy[objects++].Get());
    } else {
      break;
    }
  }
  state.componentsToDestroy.clear();
  state.objectsToDestroy.clear();

  for (int callback = 0; callback < kListedCallbacks; ++callback) {
    if (state.listsWithDead >> callback & 1) {
      std::erase_if(state.listeners[callback],
                    [](const Component* component) { return !component->IsAlive(); });
    }
  }
  state.listsWithDead = 0;
  state.FreeDestroyed();
}

// Scenes

void Lifecycle::BeginScene(const SceneObject* file) {
  SceneObject* copy = CopyIntoTemplate(file, nullptr);
  const size_t first = Current().unsettled.size();
  for (SceneObject* root : std::exchange(copy->children_, {})) {
    root->Link(nullptr);
    if (root->activeSelf_) Propagate(root, true);
  }
  Kill(copy);
  SettleFrom(first);
}

void Lifecycle::EndScene() {
  State& state = Current();
  state.sceneIsEnding = true;
  while (!state.sceneRoots.empty()) {
    for (SceneObject* root : std::vector(state.sceneRoots)) {
      if (!root->parent_ && !root->isKept_) DestroyNow(root);
    }
  }
  state.sceneIsEnding = false;

  // Now wake the kept objects that were activated while the scene was being destroyed.
  const size_t first = state.unsettled.size();
  for (SceneObject* root : state.keptRoots) {
    for (Component* component : root->GetAllInChildren<Component>()) state.unsettled.push_back(component);
  }
  SettleFrom(first);
}

bool Lifecycle::SceneIsEnding() { return Current().sceneIsEnding; }

void Lifecycle::EndAll() {
  State& state = Current();
  state.sceneIsEnding = true;
  while (!state.sceneRoots.empty() || !state.keptRoots.empty()) {
    // The scene's objects are destroyed first, then the kept objects, which they may rely on, newest first.
    DestroyNow(state.sceneRoots.empty() ? state.keptRoots.back() : state.sceneRoots.front());
  }
  DestroyDeferred();
}

}  // namespace engine
