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

// The engine finds out at compile time which of these callbacks a component overrides, and only calls those.
// OnQuit and the callbacks before it must stay first, because the engine keeps a list of listeners for each
// (see kListedCallbacks in lifecycle.cpp).
// clang-format off
#define ENGINE_CALLBACKS(X)                                                                  \
  X(OnFrame) X(OnLateFrame) X(OnPhysicsStep) X(OnDebugGui) X(OnPause) X(OnQuit)              \
  X(OnTriggerEnter) X(OnTriggerStay) X(OnTriggerExit) X(OnCollisionEnter) X(OnCollisionExit) \
  X(OnMoved) X(OnParentChanged) X(OnChildrenChanged) X(OnLayerChanged)
// clang-format on

enum class Callback : uint8_t {
#define X(name) name,
  ENGINE_CALLBACKS(X)
#undef X
};

// What the engine knows about a component's C++ class.
struct ComponentClass {
  const std::type_info& id;
  std::unique_ptr<Component> (*create)();  // null for an abstract class
  const TypeInfo& (*type)();               // its own description or its nearest base's; may be null
  uint32_t callbacks;                      // one bit for each overridden Callback
};

// The base class of all behaviours; a subclass must list it first among its bases. Constructors should only
// set members: Object() is still null, and the components of templates are constructed too, but never wake.
class Component : public Tracked {
 public:
  Component() = default;
  virtual ~Component();

  SceneObject* Object() const { return object_; }
  bool IsEnabled() const { return enabled_; }  // may be true although its object is inactive
  void SetEnabled(bool enabled);               // disabling stops its callbacks, but not its routines
  bool IsActive() const { return active_; }    // between OnEnable and OnDisable

  const ComponentClass& Class() const { return *class_; }
  const TypeInfo* Description() const { return class_->type ? &class_->type() : nullptr; }
  bool Overrides(Callback callback) const { return class_->callbacks >> static_cast<int>(callback) & 1; }

  // Shortcuts for the functions of Object(). Calls to them need scene_object.h.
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

  // Runs the routine up to its first wait before returning. On an inactive object nothing starts.
  RoutineHandle StartRoutine(Routine routine);
  void StopAllRoutines();  // also stops its delays

  virtual void OnWake() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnPhysicsStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDebugGui() {}
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only called if the component has woken

  virtual void OnTriggerEnter(Collider* other) {}
  virtual void OnTriggerStay(Collider* other) {}
  virtual void OnTriggerExit(Collider* other) {}
  virtual void OnCollisionEnter(const Collision& collision) {}
  virtual void OnCollisionExit(const Collision& collision) {}
  virtual void OnParticleHit(SceneObject* other) {}
  virtual void OnParticlesStopped() {}

  virtual void OnPause(bool paused) {}  // OnPause and OnQuit also reach disabled components that have woken
  virtual void OnQuit() {}

  // For the engine's modules. All but OnHidden only run on active components, and must not change the scene.
  virtual void OnMoved() {}            // not called again until the world placement has been read
  virtual void OnParentChanged() {}    // the object or one of its ancestors has a new parent
  virtual void OnChildrenChanged() {}  // a child was added, removed or reordered
  virtual void OnLayerChanged() {}
  virtual void OnHidden() {}  // the object became inactive; also called on disabled components

  // Called on a new copy once its described fields are set, before it wakes. Override it to copy everything
  // else that the component needs; `original` is of the same class.
  virtual void OnCopied(const Component& original) {}

 private:
  friend class SceneObject;
  friend class Lifecycle;
  friend class Copier;
  friend class Scheduler;

  // Of the members below, a copy only gets those that Copier::CloneNodes sets.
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

void Destroy(Component* component);     // at the end of the frame; ignores null and destroyed components
void DestroyNow(Component* component);  // before the call returns

namespace detail {

template <class T>
constexpr uint32_t CallbacksOf() {
  uint32_t mask = 0;
  // &T::name only has the type of Component's member if T inherits it. A private override can't be named here
  // and counts as an override too.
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
