#pragma once

#include <vector>

#include "engine/debug/log.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Wakes, starts, updates and destroys objects. For the engine's modules; the game never needs it.
class Lifecycle {
 public:
  // Calls tell(component) for each active component of the object that overrides the callback, and starts it
  // first if it hasn't started yet. The calls are guarded, and may change or destroy anything.
  template <class F>
  static void Dispatch(SceneObject* object, Callback callback, F&& tell);
  static bool MayListen(const SceneObject* object, Callback callback) {
    return object->callbacks_ >> static_cast<int>(callback) & 1;
  }

  // The phases of a frame. Each calls the components in the order they woke.
  static void RunStarts();
  static void RunPhysicsStep();
  static void RunFrame();
  static void RunLateFrame();
  static void RunDebugGui();
  static void RunPause(bool paused);
  static void RunQuit();
  static void DestroyDeferred();  // also frees the memory of all that has been destroyed

  // Templates: trees outside any scene, in which nothing wakes.
  static SceneObject* CreateTemplateRoot();
  // `parent` may be null.
  static SceneObject* CopyIntoTemplate(const SceneObject* original, SceneObject* parent);

  static const std::vector<SceneObject*>& SceneRoots();
  static const std::vector<SceneObject*>& KeptRoots();
  static void BeginScene(const SceneObject* file);  // copies of its children become the roots, and wake
  static void EndScene();
  static bool SceneIsEnding();
  static void EndAll();  // also destroys the kept objects

 private:
  friend class Component;
  friend class SceneObject;
  friend class Copier;
  friend void Destroy(SceneObject*);
  friend void Destroy(Component*);
  friend void DestroyNow(SceneObject*);
  friend void DestroyNow(Component*);
  struct State;

  static State& Current();
  static std::vector<SceneObject*>& RootsOf(const SceneObject* root);
  static void Run(Callback callback, void (Component::*phase)());
  static void Refresh(SceneObject* object);  // call it after changing the active flag or the parent
  static void Propagate(SceneObject* object, bool active);
  static void Settle(Component* component);
  static void SettleFrom(size_t first);
  static void Wake(Component* component);
  static void Kill(SceneObject* object);
  static void Kill(Component* component);
  static void MarkDying(SceneObject* object);
  static void FreeLater(SceneObject* object);
  static void FreeLater(Component* component);
};

template <class F>
void Lifecycle::Dispatch(SceneObject* object, Callback callback, F&& tell) {
  if (!MayListen(object, callback)) return;
  Component* listeners[32];
  size_t count = 0;
  for (Component* component : object->components_) {
    if (component->Overrides(callback) && count < std::size(listeners)) listeners[count++] = component;
  }
  for (Component* listener : std::span(listeners, count)) {
    if (listener->active_ && !listener->started_) RunStarts();
    if (listener->active_) Guarded(object, [&] { tell(listener); });
  }
}

}  // namespace engine
