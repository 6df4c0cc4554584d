#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <typeinfo>

#include "engine/assets/type.h"
#include "engine/routines/routine.h"
#include "engine/scene/maths.h"
#include "engine/scene/ref.h"

namespace engine {

class Collider;
class SceneObject;
struct Collision;

// The callbacks that the engine looks for at compile time, so that it only visits who overrides them.
#define ENGINE_CALLBACKS(X)                                                                  \
  X(OnFrame) X(OnLateFrame) X(OnPhysicsStep) X(OnDebugGui) X(OnPause) X(OnQuit)              \
  X(OnTriggerEnter) X(OnTriggerStay) X(OnTriggerExit) X(OnCollisionEnter) X(OnCollisionExit) \
  X(OnMoved) X(OnParentChanged) X(OnChildrenChanged) X(OnLayerChanged)

enum class Callback : uint8_t {
#define X(name) name,
  ENGINE_CALLBACKS(X)
#undef X
};

// What the engine knows of a component's C++ class, described or not.
struct ComponentClass {
  const std::type_info& id;
  std::unique_ptr<Component> (*create)();  // none for an abstract class
  const TypeInfo& (*type)();               // its own description or its nearest base's; may be none
  uint32_t callbacks;                      // a bit for each Callback that it overrides
};

// The base of all behaviours; it must be a class's first base. A constructor only sets members: Object() is
// not there yet, and the components of templates are constructed too, but never wake.
class Component : public Tracked {
 public:
  Component() = default;
  virtual ~Component();

  SceneObject* Object() const { return object_; }
  bool IsEnabled() const { return enabled_; }  // its own switch
  void SetEnabled(bool enabled);               // silences its callbacks; its routines go on
  bool IsActive() const { return active_; }    // between OnEnable and OnDisable

  const ComponentClass& Class() const { return *class_; }
  const TypeInfo* Description() const { return class_->type ? &class_->type() : nullptr; }
  bool Overrides(Callback callback) const { return class_->callbacks >> static_cast<int>(callback) & 1; }

  // The same as on Object(); they need scene_object.h.
  template <class T>
  T* Add();
  template <class T>
  T* Get() const;
  template <class T>
  T* GetInChildren(bool inactiveToo = false) const;
  template <class T>
  T* GetInParents() const;
  template <class T>
  T* Need() const;
  template <class T>
  T* NeedInChildren(bool inactiveToo = false) const;
  template <class T>
  T* NeedInParents() const;

  // The part before the first wait runs inside the call. On an inactive object nothing starts.
  RoutineHandle StartRoutine(Routine routine);
  void StopAllRoutines();  // its delays too

  virtual void OnWake() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnPhysicsStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDebugGui() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only if it ever woke

  virtual void OnTriggerEnter(Collider* other) {}
  virtual void OnTriggerStay(Collider* other) {}
  virtual void OnTriggerExit(Collider* other) {}
  virtual void OnCollisionEnter(const Collision& collision) {}
  virtual void OnCollisionExit(const Collision& collision) {}
  virtual void OnParticleHit(SceneObject* other) {}
  virtual void OnParticlesStopped() {}

  virtual void OnPause(bool paused) {}  // these two also reach who is switched off, once it has woken
  virtual void OnQuit() {}

  // For the engine's modules, told while live. They only take note: they change nothing in the scene.
  virtual void OnMoved() {}            // once, then not again until somebody has read the world placement
  virtual void OnParentChanged() {}    // of its object or an ancestor
  virtual void OnChildrenChanged() {}  // one came, went or changed its place in the order
  virtual void OnLayerChanged() {}
  virtual void OnHidden() {}  // its object becomes inactive; told also while it is switched off itself

  // On a fresh copy, after the described fields and before it wakes: takes over what is not described.
  // `original` is of the same class.
  virtual void OnCopied(const Component& original) {}

 private:
  friend class SceneObject;
  friend class Lifecycle;
  friend class Copier;
  friend class Scheduler;

  SceneObject* object_ = nullptr;
  const ComponentClass* class_ = nullptr;
  mutable Component* twin_ = nullptr;  // its copy, while one is being made
  int routineCount_ = 0;
  bool enabled_ = true;
  bool awake_ = false;
  bool active_ = false;
  bool started_ = false;
  bool awaitsStart_ = false;
  bool dying_ = false;
};

void Destroy(Component* component);     // at the end of the frame; harmless on none and on what is gone
void DestroyNow(Component* component);  // before the call returns

namespace detail {

template <class T>
constexpr uint32_t CallbacksOf() {
  uint32_t mask = 0;
  // An inherited member keeps its base's type; a private override cannot be named here, and counts too.
#define X(name)                                                                             \
  if (!requires { requires std::same_as<decltype(&T::name), decltype(&Component::name)>; }) \
    mask |= 1u << static_cast<int>(Callback::name);
  ENGINE_CALLBACKS(X)
#undef X
  return mask;
}

template <class T>
constexpr ComponentClass MakeClass() {
  ComponentClass made{typeid(T), nullptr, nullptr, CallbacksOf<T>()};
  if constexpr (!std::is_abstract_v<T>)
    made.create = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
  if constexpr (HasDescription<T>) made.type = &TypeOf<DescribedAs<T>>;
  return made;
}

}  // namespace detail

template <class T>
inline constexpr ComponentClass kClassOf = detail::MakeClass<T>();

}  // namespace engine
