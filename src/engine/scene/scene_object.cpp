/*
 * Maintains the tree of objects, their placement and their components. Changes to the tree go
 * through Unlink and Link, which keep parent_ and the lists of siblings in step; Lifecycle holds
 * the lists of roots. Only the local placement is set directly: a change marks the subtree as
 * moved, and UpdateWorld later derives the world matrix and rotation from the parent's. Notify
 * tells components about changes while these are under way.
 */
#include "engine/scene/scene_object.h"

#include <stdexcept>

#include "engine/assets/type_info.h"
#include "engine/scene/lifecycle.h"

namespace engine {

SceneObject* SceneObject::Create(std::string name, SceneObject* parent) {
  auto* object = new SceneObject;
  object->name = std::move(name);
  object->Link(parent);
  object->active_ = !parent || parent->active_;
  return object;
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }

void SceneObject::SetLayer(int layer) {
  if (layer < 0 || layer > 31) return Error(Path(), ": there is no layer ", layer);
  if (layer == layer_) return;
  layer_ = static_cast<int8_t>(layer);
  Notify(Callback::OnLayerChanged, &Component::OnLayerChanged);
}

void SceneObject::SetLayerOfSubtree(int layer) {
  SetLayer(layer);
  // Passes on layer_, not the argument: a refused number then logs a single error, and the subtree
  // takes the layer that this object has kept.
  for (SceneObject* child : children_) child->SetLayerOfSubtree(layer_);
}

void SceneObject::SetActive(bool active) {
  if (active == activeSelf_ || dying_) return;
  activeSelf_ = active;
  if (parent_) parent_->NoteChange();
  Lifecycle::Refresh(this);
}

void SceneObject::KeepAcrossScenes() {
  SceneObject* root = Root();
  if (root->isKept_ || root->isTemplate_ || root->dying_) return;
  root->Unlink();
  // Changed between Unlink and Link, because each looks up the list of roots for the object as it
  // is then: first the scene's, then the kept one.
  root->isKept_ = true;
  root->Link(nullptr);
}

SceneObject* SceneObject::Root() { return parent_ ? parent_->Root() : this; }

SceneObject* SceneObject::Child(int index) const {
  return index >= 0 && index < ChildCount() ? children_[index] : nullptr;
}

std::vector<SceneObject*>* SceneObject::Siblings() const {
  if (parent_) return &parent_->children_;
  return isTemplate_ || !IsAlive() ? nullptr : &Lifecycle::RootsOf(this);
}

int SceneObject::Index() const {
  const std::vector<SceneObject*>* siblings = Siblings();
  return siblings ? static_cast<int>(std::ranges::find(*siblings, this) - siblings->begin()) : 0;
}

void SceneObject::SetIndex(int index) {
  std::vector<SceneObject*>* siblings = Siblings();
  if (!siblings || !IsAlive()) return;
  // The index counts after the removal: in A B C D, SetIndex(2) on A leaves B C D and then gives B
  // C A D.
  index = std::clamp(index, 0, static_cast<int>(siblings->size()) - 1);
  if ((*siblings)[index] == this) return;
  std::erase(*siblings, this);
  siblings->insert(siblings->begin() + index, this);
  if (parent_) parent_->MarkChildrenChanged();
}

void SceneObject::Link(SceneObject* parent) {
  // A child of a destroyed parent would never be freed. So the object goes to the top level instead, and is
  // destroyed at the end of the frame.
  if (parent && !parent->IsAlive()) {
    parent = nullptr;
    Destroy(this);
  }
  parent_ = parent;
  if (std::vector<SceneObject*>* siblings = Siblings()) siblings->push_back(this);
  if (parent_) parent_->MarkChildrenChanged();
}

// The object must be in its list, as the search has no case for a miss. base() points one past the
// element found, hence the - 1. parent_ is cleared last, because Siblings and the notification
// still need it.
void SceneObject::Unlink() {
  if (std::vector<SceneObject*>* siblings = Siblings()) {
    // Searches from the back, where most of the removed objects are.
    siblings->erase(std::find(siblings->rbegin(), siblings->rend(), this).base() - 1);
  }
  if (parent_) parent_->MarkChildrenChanged();
  parent_ = nullptr;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorld) {
  if (parent == parent_ || dying_) return;
  if (parent && parent->IsWithin(this)) return Error(Path(), " can't become its own descendant");
  // Read before Unlink, because the world placement depends on the old parent.
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Mat4 world = WorldMatrix();
  const SceneObject* oldRoot = Root();
  const bool wasKept = oldRoot->isKept_;
  Unlink();
  // A child taken out of a kept tree becomes a kept root itself. Below a parent the flag is off,
  // since the root's flag decides.
  isKept_ = !parent && wasKept;
  isTemplate_ = false;
  Link(parent);
  MarkMoved();
  if (keepWorld) {
    SetPosition(position);
    SetRotation(rotation);
    const Vec3 oldScale = localScale_;
    // With a local scale of 1, WorldScale returns just what the new ancestors contribute. It
    // depends on the local rotation, so SetRotation has to come first.
    SetLocalScale(kOne);
    const Vec3 inherited = WorldScale();
    const glm::mat3 axes = glm::mat3_cast(rotation);
    Vec3 scale = oldScale;
    for (int axis = 0; axis < 3; ++axis) {
      if (inherited[axis] == 0) continue;
      // Measures the old world axis along the object's direction and divides out the inherited
      // scale: a world scale of 2 below a parent scaled by 4 needs 0.5. An inherited 0 can't be
      // divided out, so that axis keeps its old scale.
      const float kept = glm::dot(axes[axis], Vec3(world[axis])) / inherited[axis];
      if (std::abs(kept - oldScale[axis]) > 1e-5f) scale[axis] = kept;  // or rounding errors would add up
    }
    SetLocalScale(scale);
  }
  NotifyParentChanged();
  Lifecycle::Refresh(this);
}

bool SceneObject::IsWithin(const SceneObject* ancestor) const {
  return this == ancestor || (parent_ && parent_->IsWithin(ancestor));
}

// Compares whole names as prefixes, so a name may itself contain a slash. For "Arm/Hand", a child
// "Ar" is skipped, as "m/Hand" doesn't begin with a slash. If several children are called "Arm",
// the search goes on until one has a "Hand".
SceneObject* SceneObject::FindChild(std::string_view path) const {
  for (SceneObject* child : children_) {
    if (!path.starts_with(child->name)) continue;
    const std::string_view rest = path.substr(child->name.size());
    if (rest.empty()) return child;
    if (rest.front() != '/') continue;
    if (SceneObject* found = child->FindChild(rest.substr(1))) return found;
  }
  return nullptr;
}

// Goes depth first: everything below one child is searched before the next child's own name is
// compared.
SceneObject* SceneObject::FindInChildren(std::string_view wanted) const {
  for (SceneObject* child : children_) {
    if (child->name == wanted) return child;
    if (SceneObject* found = child->FindInChildren(wanted)) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::NeedChild(int index) const {
  if (SceneObject* found = Child(index)) return found;
  PrintCallers();
  throw std::runtime_error(Concat(Path(), " needs a child number ", index));
}

SceneObject* SceneObject::NeedChild(std::string_view path) const {
  if (SceneObject* found = FindChild(path)) return found;
  PrintCallers();
  throw std::runtime_error(Concat(Path(), " needs a child \"", path, "\""));
}

SceneObject* SceneObject::NeedInChildren(std::string_view wanted) const {
  if (SceneObject* found = FindInChildren(wanted)) return found;
  PrintCallers();
  throw std::runtime_error(Concat(Path(), " needs a node \"", wanted, "\" below it"));
}

SceneObject* SceneObject::NeedContaining(std::string_view text) const {
  if (SceneObject* found = FindContaining(text)) return found;
  PrintCallers();
  throw std::runtime_error(Concat(Path(), " needs a node \"...", text, "...\" below it"));
}

void SceneObject::ThrowMissing(const std::type_info& wanted, const char* where) const {
  PrintCallers();
  throw std::runtime_error(Concat(Path(), " needs a ", NameOfClass(wanted), " ", where));
}

SceneObject* SceneObject::FindContaining(std::string_view text) const {
  for (SceneObject* child : children_) {
    if (child->name.find(text) != std::string::npos) return child;
    if (SceneObject* found = child->FindContaining(text)) return found;
  }
  return nullptr;
}

Component* SceneObject::Add(const ComponentClass& componentClass) {
  if (!IsAlive() || !componentClass.create) {
    Error(Path(), ": cannot add a ", NameOfClass(componentClass.id));
    return nullptr;
  }
  Component* component = componentClass.create().release();
  component->object_ = this;
  component->class_ = &componentClass;
  components_.push_back(component);
  callbacks_ |= componentClass.callbacks;
  NoteChange();
  // Comes after the component is in the list and its callbacks are registered, so that code run
  // from here finds it complete. If it gets destroyed on the way, the caller receives null.
  Lifecycle::Settle(component);
  return component->IsAlive() ? component : nullptr;
}

Component* SceneObject::Add(const TypeInfo& type) {
  if (type.componentClass) return Add(*type.componentClass);
  Error(Path(), ": ", type.name, " isn't a component");
  return nullptr;
}

// Loops over components_ itself, where Dispatch copies the listeners first. So a hook must not add
// components to this object or remove them.
void SceneObject::Notify(Callback callback, void (Component::*hook)()) {
  if (!Lifecycle::MayListen(this, callback)) return;
  for (Component* component : components_) {
    if (component->active_ && component->Overrides(callback)) (component->*hook)();
  }
}

void SceneObject::NotifyParentChanged() {
  Notify(Callback::OnParentChanged, &Component::OnParentChanged);
  for (SceneObject* child : children_) child->NotifyParentChanged();
}

void SceneObject::MarkMoved() {
  // Relies on a rule: if an object is marked, so is everything below it. UpdateWorld keeps it by
  // bringing the parent up to date before it clears the child's mark. Repeated moves therefore
  // cost little, and OnMoved isn't repeated until the world placement has been worked out again.
  if (moved_) return;
  moved_ = true;
  for (SceneObject* child : children_) child->MarkMoved();
  Notify(Callback::OnMoved, &Component::OnMoved);
}

void SceneObject::MarkPlacementChanged() {
  if (parent_) parent_->NoteChange();
  MarkMoved();
}

void SceneObject::MarkChildrenChanged() {
  NoteChange();
  Notify(Callback::OnChildrenChanged, &Component::OnChildrenChanged);
}

void SceneObject::UpdateWorld() const {
  const Mat4 local = Compose(localPosition_, localRotation_, localScale_);
  if (parent_) {
    // WorldMatrix must be called before parent_->rotation_ is read below, because it is what
    // refreshes both. The loop leaves out the bottom row, which is 0 0 0 1 in a placement; the
    // parent's translation is added afterwards.
    const Mat4& above = parent_->WorldMatrix();
    for (int column = 0; column < 4; ++column) {
      world_[column] = above[0] * local[column].x + above[1] * local[column].y + above[2] * local[column].z;
    }
    world_[3] += above[3];
    rotation_ = parent_->rotation_ * localRotation_;
  } else {
    world_ = local;
    rotation_ = localRotation_;
  }
  moved_ = false;
}

Vec3 SceneObject::LocalEuler() const { return eulerIsSet_ ? localEuler_ : ToEuler(localRotation_); }

void SceneObject::SetLocalPosition(Vec3 position) {
  if (position == localPosition_) return;
  localPosition_ = position;
  MarkPlacementChanged();
}

void SceneObject::SetLocalRotation(Quat rotation) {
  if (rotation == localRotation_) return;
  localRotation_ = rotation;
  eulerIsSet_ = false;
  MarkPlacementChanged();
}

void SceneObject::SetLocalScale(Vec3 scale) {
  if (scale == localScale_) return;
  localScale_ = scale;
  MarkPlacementChanged();
}

// SetLocalRotation clears eulerIsSet_, so the angles are stored after it. They read back as given:
// a y of -90 stays -90, where ToEuler would return 270.
void SceneObject::SetLocalEuler(Vec3 degrees) {
  SetLocalRotation(Euler(degrees));
  localEuler_ = degrees;
  eulerIsSet_ = true;
}

void SceneObject::SetLocalPlacement(Vec3 position, Quat rotation, Vec3 scale) {
  SetLocalPosition(position);
  SetLocalRotation(rotation);
  SetLocalScale(scale);
}

Vec3 SceneObject::WorldScale() const {
  if (!parent_) return localScale_;
  // Only multiplies the scales, unless an ancestor is scaled unevenly. The general formula has
  // rounding errors, with which a collider would rebuild its shape whenever it turns.
  const Vec3 above = parent_->WorldScale();
  if ((above.x == above.y && above.y == above.z) || localRotation_ == kNoRotation) return above * localScale_;
  // Weighs the parent's scale by where each local axis points. Below a parent scaled (2, 1, 1), a
  // child turned 90 degrees about z gets 1 along its x and 2 along its y.
  const glm::mat3 axes = glm::mat3_cast(localRotation_);
  return localScale_ * Vec3(glm::dot(axes[0], above * axes[0]), glm::dot(axes[1], above * axes[1]),
                            glm::dot(axes[2], above * axes[2]));
}

void SceneObject::SetPosition(Vec3 position) {
  if (!moved_ && position == Position()) return;  // converting to local and back would round
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

void SceneObject::SetRotation(Quat rotation) {
  // rotation_ is out of date while moved_ is set, so it may only be compared otherwise. The
  // conjugate of a unit quaternion is its inverse, which takes the parent's rotation out again.
  if (!moved_ && rotation == rotation_) return;
  SetLocalRotation(glm::normalize(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation));
}

void SceneObject::LookAt(Vec3 point) {
  const Vec3 direction = Normalise(point - Position());
  if (direction != kZero) SetRotation(LookRotation(direction));
}

// Undoes the placements from the root downwards, each in the order position, rotation, scale. With
// position 1 and scale 2 on x, a world x of 5 becomes (5 - 1) / 2 = 2. An axis scaled to 0 has no
// inverse and gives 0.
Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
  const Vec3 inParent = parent_ ? parent_->ToLocal(worldPoint) : worldPoint;
  Vec3 local = glm::conjugate(localRotation_) * (inParent - localPosition_);
  for (int axis = 0; axis < 3; ++axis)
    local[axis] = localScale_[axis] == 0 ? 0 : local[axis] / localScale_[axis];
  return local;
}

}  // namespace engine
