#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/maths.h"
#include "engine/scene/ref.h"

namespace engine {

// A named node of the scene with a placement, ordered children and components.
// Plain pointers to it are only for use within a call; to keep one, store a Ref.
class SceneObject final : public Tracked {
 public:
  // Places the new object at its parent's origin or, without a parent, at the top level of the active scene.
  static SceneObject* Create(std::string name, SceneObject* parent = nullptr);

  std::string name;
  std::string tag = "Untagged";

  std::string Path() const;  // "root/child/this", for messages
  int Layer() const { return layer_; }
  void SetLayer(int layer);  // 0 to 31; anything else is refused with an error
  void SetLayerOfSubtree(int layer);

  bool IsActiveSelf() const { return activeSelf_; }
  bool IsActive() const { return active_; }  // false if an ancestor is inactive, and always in a template
  void SetActive(bool active);
  void KeepAcrossScenes();  // also keeps the rest of its hierarchy, from the root down

  // Hierarchy

  SceneObject* Parent() const { return parent_; }
  SceneObject* Root();
  // Don't iterate over this while children may be added or removed: use indices, or a copy.
  const std::vector<SceneObject*>& Children() const { return children_; }
  int ChildCount() const { return static_cast<int>(children_.size()); }
  SceneObject* Child(int index) const;  // null outside the range
  int Index() const;
  void SetIndex(int index);  // clamped
  void SetParent(SceneObject* parent, bool keepWorld = true);
  bool IsWithin(const SceneObject* ancestor) const;  // also true for the object itself

  // All three also find inactive objects, and compare names byte by byte.
  SceneObject* FindChild(std::string_view path) const;         // "a/b" finds the child b of the child a
  SceneObject* FindInChildren(std::string_view wanted) const;  // depth first, excluding itself
  SceneObject* FindContaining(std::string_view text) const;

  // Components. T may be a base class or an interface.

  template <class T>
  T* Add() {  // wakes it before returning; null if it destroyed itself on waking
    if constexpr (requires { T::kOnePerObject; }) {
      if (T* old = Get<T>()) return old;
    }
    return static_cast<T*>(Add(kClassOf<T>));
  }
  Component* Add(const ComponentClass& componentClass);
  Component* Add(const TypeInfo& type);
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  const std::vector<Component*>& Components() const { return components_; }
  template <class T>
  T* Get() const;
  template <class T>
  std::vector<T*> GetAll() const;
  // These search the object itself, then its descendants depth first, by default without inactive children.
  template <class T>
  T* GetInChildren(bool inactiveToo = false) const;
  template <class T>
  std::vector<T*> GetAllInChildren(bool inactiveToo = false) const;
  template <class T>
  T* GetInParents() const;  // starting with the object itself

  // Look-ups for code that can't go on without the result. They never return null: they throw an error with
  // this object's path and the name that was wanted.

  SceneObject* NeedChild(int index) const;
  SceneObject* NeedChild(std::string_view path) const;
  SceneObject* NeedInChildren(std::string_view wanted) const;
  SceneObject* NeedContaining(std::string_view text) const;
  template <class T>
  T* Need() const {
    return Insist(Get<T>(), "on it");
  }
  template <class T>
  T* NeedInChildren(bool inactiveToo = false) const {
    return Insist(GetInChildren<T>(inactiveToo), "on or below it");
  }
  template <class T>
  T* NeedInParents() const {
    return Insist(GetInParents<T>(), "on or above it");
  }

  // Placement

  Vec3 LocalPosition() const { return localPosition_; }
  Quat LocalRotation() const { return localRotation_; }
  Vec3 LocalScale() const { return localScale_; }
  Vec3 LocalEuler() const;  // exactly as last set by SetLocalEuler; otherwise each from 0 to 360
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalEuler(Vec3 degrees);
  void SetLocalPlacement(Vec3 position, Quat rotation, Vec3 scale);

  const Mat4& WorldMatrix() const {
    if (moved_) UpdateWorld();
    return world_;
  }
  Vec3 Position() const { return WorldMatrix()[3]; }
  Quat Rotation() const {
    if (moved_) UpdateWorld();
    return rotation_;
  }
  Vec3 EulerAngles() const { return ToEuler(Rotation()); }
  Vec3 WorldScale() const;  // combined with the scales of all ancestors, along its own axes
  Vec3 Forward() const { return Rotation() * kForward; }
  Vec3 Right() const { return Rotation() * kRight; }
  Vec3 Up() const { return Rotation() * kUp; }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEulerAngles(Vec3 degrees) { SetRotation(Euler(degrees)); }
  void LookAt(Vec3 point);  // does nothing if the point is its own position

  Vec3 ToWorld(Vec3 localPoint) const { return WorldMatrix() * Vec4(localPoint, 1); }
  Vec3 ToLocal(Vec3 worldPoint) const;  // 0 on an axis with scale 0

  // Lets a canvas visit only what has changed. An object and its ancestors are marked when one of its
  // children is added, removed, moved or switched on or off, and when a component calls NoteChange. Outside
  // canvases the marks are never cleared, so they cost nothing there.
  void NoteChange() {
    for (SceneObject* object = this; object && !object->changed_; object = object->parent_)
      object->changed_ = true;
  }
  bool HasChanged() const { return changed_; }
  // Call it on the active children first. NoteChange stops at a marked object, so a child that stayed marked
  // couldn't report its next change.
  void ForgetChange() { changed_ = false; }

 private:
  friend class Component;
  friend class Lifecycle;
  friend class Copier;

  friend void DestroyNow(SceneObject*);

  SceneObject() = default;
  ~SceneObject() = default;

  template <class T>
  static T* As(Component* component);
  template <class T>
  void Collect(std::vector<T*>& found, bool inactiveToo) const;
  template <class T>
  T* Insist(T* found, const char* where) const {
    if (!found) ThrowMissing(typeid(T), where);
    return found;
  }
  [[noreturn]] void ThrowMissing(const std::type_info& wanted, const char* where) const;
  std::vector<SceneObject*>* Siblings() const;  // null for the root of a template
  void Link(SceneObject* parent);
  void Unlink();
  void MarkMoved();
  void MarkPlacementChanged();
  void MarkChildrenChanged();
  void UpdateWorld() const;
  void Notify(Callback callback, void (Component::*hook)());
  void NotifyParentChanged();

  // Of the members below, a copy only gets those that Copier::CloneNodes sets.
  mutable bool moved_ = true;  // world_ is out of date, here and in all descendants
  bool changed_ = true;
  bool activeSelf_ = true;
  bool active_ = false;
  bool isTemplate_ = false;  // only set for roots
  bool isKept_ = false;      // only set for roots
  bool dying_ = false;
  bool eulerIsSet_ = true;
  int8_t layer_ = 0;
  uint32_t callbacks_ = 0;  // a bit for each Callback that a present or former component overrides
  SceneObject* parent_ = nullptr;
  Vec3 localPosition_{};
  Quat localRotation_ = kNoRotation;
  Vec3 localScale_ = kOne;
  Vec3 localEuler_{};
  mutable Mat4 world_{1};
  mutable Quat rotation_ = kNoRotation;
  std::vector<SceneObject*> children_;   // owned
  std::vector<Component*> components_;   // owned
  mutable SceneObject* twin_ = nullptr;  // its copy, while one is being made
};

void Destroy(SceneObject* object);     // at the end of the frame; ignores null and destroyed objects
void DestroyNow(SceneObject* object);  // before the call returns

// Copies a live object or a node of a template; the copy has woken when this returns. It keeps the original's
// name and, unless a position is given, its local placement. Null if the original is null or the copy
// destroyed itself on waking.
Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent = nullptr);
Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent, Vec3 worldPosition);
Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent, Vec3 worldPosition,
                      Quat worldRotation);
template <std::same_as<Ref<SceneObject>> Kept, class... Placing>
Ref<SceneObject> Copy(const Kept& original, Placing&&... placing) {
  return original ? Copy(original.Get(), std::forward<Placing>(placing)...) : original;
}

template <class T>
T* SceneObject::As(Component* component) {
  // Most look-ups fail, and a failing dynamic_cast is slow, so this remembers classes that aren't a T.
  static const ComponentClass* others[64];
  const ComponentClass* asked = &component->Class();
  const ComponentClass*& other =
      others[reinterpret_cast<uintptr_t>(asked) / sizeof *asked % std::size(others)];
  if (other == asked) return nullptr;
  if constexpr (std::derived_from<T, Component>) {
    if (&asked->id == &typeid(T)) return static_cast<T*>(component);
  }
  T* found = dynamic_cast<T*>(component);
  if (!found) other = asked;
  return found;
}

template <class T>
T* SceneObject::Get() const {
  for (Component* component : components_) {
    if (T* found = As<T>(component)) return found;
  }
  return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
  std::vector<T*> all;
  for (Component* component : components_) {
    if (T* found = As<T>(component)) all.push_back(found);
  }
  return all;
}

template <class T>
T* SceneObject::GetInChildren(bool inactiveToo) const {
  if (T* own = Get<T>()) return own;
  for (const SceneObject* child : children_) {
    if (!inactiveToo && !child->activeSelf_) continue;
    if (T* found = child->GetInChildren<T>(inactiveToo)) return found;
  }
  return nullptr;
}

template <class T>
void SceneObject::Collect(std::vector<T*>& found, bool inactiveToo) const {
  for (Component* component : components_) {
    if (T* own = As<T>(component)) found.push_back(own);
  }
  for (const SceneObject* child : children_) {
    if (inactiveToo || child->activeSelf_) child->Collect(found, inactiveToo);
  }
}

template <class T>
std::vector<T*> SceneObject::GetAllInChildren(bool inactiveToo) const {
  std::vector<T*> found;
  Collect(found, inactiveToo);
  return found;
}

template <class T>
T* SceneObject::GetInParents() const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (T* found = object->Get<T>()) return found;
  }
  return nullptr;
}

template <class T>
T* Component::Add() {
  return object_->Add<T>();
}
template <class T>
T* Component::Get() const {
  return object_->Get<T>();
}
template <class T>
T* Component::Need() const {
  return object_->Need<T>();
}
template <class T>
T* Component::NeedInChildren(bool inactiveToo) const {
  return object_->NeedInChildren<T>(inactiveToo);
}
template <class T>
T* Component::NeedInParents() const {
  return object_->NeedInParents<T>();
}
template <class T>
T* Component::GetInChildren(bool inactiveToo) const {
  return object_->GetInChildren<T>(inactiveToo);
}
template <class T>
T* Component::GetInParents() const {
  return object_->GetInParents<T>();
}

}  // namespace engine
