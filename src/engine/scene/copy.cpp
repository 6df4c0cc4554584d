/*
 * Copies a tree of scene objects, optionally putting the copy into a scene. The work runs in
 * passes over the original: the first builds the new nodes and components and links each original
 * to its copy, the second assigns the described fields and redirects references, and the last
 * clears the links. The result is dormant until a spawn gives it a parent and a place and then
 * lets its components wake.
 */
#include "engine/assets/value_type.h"
#include "engine/scene/lifecycle.h"

namespace engine {

// While a tree is copied, the `twin_` of each original points to its copy. So references within the tree can
// be redirected to the copies.
class Copier {
 public:
  // The copy belongs to no scene yet.
  static SceneObject* Clone(const SceneObject* original) {
    SceneObject* copy = CloneNodes(original, nullptr);
    copy->isTemplate_ = true;
    // Needs all nodes of the copy to exist, because a field may refer to a node that comes later
    // in the tree.
    CopyFields(original);
    Forget(original);
    return copy;
  }

  template <class Placing>
  static SceneObject* Spawn(const SceneObject* original, SceneObject* parent, Placing place) {
    if (!original || !original->IsAlive()) return nullptr;
    SceneObject* copy = Clone(original);
    copy->isTemplate_ = false;
    copy->Link(parent);
    // The parent is already set, so a world position is applied relative to it. Nothing has woken
    // yet, so OnWake finds the object in its final place.
    place(copy);
    Lifecycle::Refresh(copy);
    // Callbacks run by Refresh may already have destroyed the copy.
    return copy->IsAlive() ? copy : nullptr;
  }

 private:
  static SceneObject* CloneNodes(const SceneObject* original, SceneObject* parent) {
    auto* copy = new SceneObject;
    original->twin_ = copy;
    copy->name = original->name;
    copy->tag = original->tag;
    copy->layer_ = original->layer_;
    copy->activeSelf_ = original->activeSelf_;
    copy->callbacks_ = original->callbacks_;
    copy->parent_ = parent;
    copy->localPosition_ = original->localPosition_;
    copy->localRotation_ = original->localRotation_;
    copy->localScale_ = original->localScale_;
    copy->localEuler_ = original->localEuler_;
    copy->eulerIsSet_ = original->eulerIsSet_;

    copy->components_.reserve(original->components_.size());
    for (const Component* component : original->components_) {
      // The flags for waking and starting aren't copied, so the copy of a running component goes
      // through OnWake and OnStart itself.
      Component* twin = component->twin_ = component->class_->create().release();
      twin->object_ = copy;
      twin->class_ = component->class_;
      twin->enabled_ = component->enabled_;
      copy->components_.push_back(twin);
    }
    copy->children_.reserve(original->children_.size());
    for (const SceneObject* child : original->children_) copy->children_.push_back(CloneNodes(child, copy));
    return copy;
  }

  static void CopyFields(const SceneObject* original) {
    for (const Component* component : original->components_) {
      if (const TypeInfo* type = component->Description()) {
        for (const TypeInfo::Field& field : type->fields) {
          void* value = field.In(component->twin_);
          field.type->assign(value, field.In(component));
          Redirect(*field.type, value);
        }
      }
      // At this point the fields of the object's later components and of its children aren't
      // assigned yet.
      component->twin_->OnCopied(*component);
    }
    for (const SceneObject* child : original->children_) CopyFields(child);
  }

  // A reference to something outside the copied tree finds no twin and keeps the original's
  // target.
  static void Redirect(const ValueType& type, void* value) {
    using Kind = ValueType::Kind;
    switch (type.kind) {
      case Kind::Object:
        if (auto& ref = *static_cast<Ref<SceneObject>*>(value); ref && ref->twin_) ref = ref->twin_;
        break;
      case Kind::Component:
        if (const Component* target = type.getComponent(value); target && target->twin_) {
          type.setComponent(value, target->twin_);
        }
        break;
      case Kind::List:
      case Kind::Optional:
        for (size_t i = 0, count = type.count(value); i < count; ++i)
          Redirect(*type.element, type.at(value, i));
        break;
      case Kind::Map:
        // Only the values are redirected; the keys stay as they were assigned.
        type.visit(value, [&](const void*, void* entry) { Redirect(*type.element, entry); });
        break;
      case Kind::Record:
        for (const TypeInfo::Field& field : type.record().fields) Redirect(*field.type, field.In(value));
        break;
      default:
        break;
    }
  }

  // A link left behind would redirect references in a later copy of some other tree to this old
  // copy.
  static void Forget(const SceneObject* original) {
    original->twin_ = nullptr;
    for (const Component* component : original->components_) component->twin_ = nullptr;
    for (const SceneObject* child : original->children_) Forget(child);
  }
};

SceneObject* Lifecycle::CopyIntoTemplate(const SceneObject* original, SceneObject* parent) {
  // Under a parent that belongs to a template the copy stays asleep, because Refresh finds the
  // parent inactive.
  return parent ? Copy(original, parent).Get() : Copier::Clone(original);
}

Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent) {
  return Copier::Spawn(original, parent, [](SceneObject*) {});
}

Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent, Vec3 worldPosition) {
  return Copier::Spawn(original, parent, [&](SceneObject* copy) { copy->SetPosition(worldPosition); });
}

Ref<SceneObject> Copy(const SceneObject* original, SceneObject* parent, Vec3 worldPosition,
                      Quat worldRotation) {
  return Copier::Spawn(original, parent, [&](SceneObject* copy) {
    copy->SetPosition(worldPosition);
    copy->SetRotation(worldRotation);
  });
}

}  // namespace engine
