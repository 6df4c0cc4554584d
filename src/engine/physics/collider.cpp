/*
 * Turns the settings of box, sphere, capsule and mesh colliders into shapes for the physics world.
 * Setters for size, centre, mesh or trigger store their value and call Changed, which only marks
 * the proxy stale; Measure works out size, centre and rotation from the object's current
 * placement. Queries such as WorldBounds use the proxy's shape if it is up to date and otherwise
 * build a temporary one from Measure, so they also work on a disabled collider. Box and mesh
 * colliders may borrow from the mesh their object shows until OnWake fixes it.
 */
#include "engine/physics/collider.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/world.h"

namespace engine {
namespace {

using physics::ShapeKind;
using physics::World;

constexpr float kMinHalfSize = 0.001f;  // a size of 0 is invalid, but objects that scale up start with it
constexpr float kMinMeshScale = 1e-4f;

// Negative sizes, as from a mirrored object, count as positive: (2, 0, -4) gives (1, 0.001, 2).
Vec3 HalfOf(Vec3 size) { return glm::max(glm::abs(size) / 2.0f, kMinHalfSize); }

SharedMesh ShownMesh(const Component& beside) {
  const Renderer* renderer = beside.Get<Renderer>();
  return renderer ? renderer->GetMesh() : nullptr;
}

// Calls `ask` with the collider's shape in the world or, if that is missing or stale, with a temporary one.
template <class Result, class Ask>
Result AskShape(const Collider& collider, Result without, Ask ask) {
  // Without the check for staleness, a query straight after a setter would answer with the old
  // shape.
  if (const physics::Proxy* proxy = collider.Proxy(); proxy && proxy->IsIn() && !proxy->stale) {
    return ask(proxy->shape);
  }
  const std::optional<Collider::Form> form = collider.Measure();
  return form ? ask(physics::Shape(form->size, form->centre, form->rotation)) : without;
}

}  // namespace

void PhysicsMaterial::Describe(Type<PhysicsMaterial>& type) {
  type.Fields<&PhysicsMaterial::friction, &PhysicsMaterial::bounce>();
}
DESCRIBED(PhysicsMaterial);

SceneObject* Collision::Object() const {
  const RigidBody* body = collider->Body();
  return body ? body->Object() : collider->Object();
}

// Defined here because the header only declares Proxy, and unique_ptr needs the complete type to
// delete it.
Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::SetTrigger(bool trigger) {
  trigger_ = trigger;
  Changed();
}

void Collider::SetSurface(PhysicsMaterial surface) {
  surface_ = surface;
  // The shape doesn't depend on the surface, so this bypasses Changed and, unlike it, also applies
  // while the collider is inactive.
  if (proxy_) World::Current().Redo(*proxy_);
}

RigidBody* Collider::Body() const {
  for (const SceneObject* object = Object(); object; object = object->Parent()) {
    RigidBody* body = object->Get<RigidBody>();
    // An inactive body on an active object is passed over and the search goes on above it. On an
    // inactive object the body counts anyway, so colliders in a hidden hierarchy still find
    // theirs.
    if (body && (body->IsActive() || !object->IsActive())) return body;
  }
  return nullptr;
}

Bounds Collider::WorldBounds() const {
  return AskShape(*this, Bounds::Around(Object()->Position(), kZero), [](const physics::Shape& shape) {
    return Bounds{physics::FromBullet(shape.Box().Mins()), physics::FromBullet(shape.Box().Maxs())};
  });
}

Vec3 Collider::ClosestPoint(Vec3 point) const {
  return AskShape(*this, Object()->Position(), [&](const physics::Shape& shape) {
    return physics::FromBullet(shape.ClosestPoint(physics::ToBullet(point)));
  });
}

void Collider::OnEnable() {
  // The proxy is kept when the collider is disabled, so its id, which settles ties in a
  // character's sweep, stays the same.
  if (!proxy_) proxy_ = std::make_unique<physics::Proxy>(*this, World::Current().NextId());
  Changed();
}

// Relies on OnEnable having run, since that creates the proxy.
void Collider::OnDisable() { World::Current().Remove(*proxy_); }

void Collider::OnDestroy() {
  if (proxy_) World::Current().contacts.Forget(*proxy_);
}

void Collider::OnMoved() { Changed(); }
void Collider::OnLayerChanged() { Changed(); }

void Collider::OnParentChanged() {
  // Set outside Changed, which does nothing while inactive: a new parent can mean a different
  // Body().
  if (proxy_) proxy_->regroup = true;
  Changed();
}

void Collider::Changed() {
  // Changes made while inactive aren't lost, because OnEnable calls this again.
  if (proxy_ && IsActive()) World::Current().MarkStale(*proxy_);
}

// Half the height is never less than the radius, so radius 0.5 with height 0 gives a sphere of
// radius 0.5.
physics::ShapeSize Collider::CapsuleSize(float radius, float height) {
  radius = std::max(std::abs(radius), kMinHalfSize);
  return {.kind = ShapeKind::Capsule, .halfSize = {radius, std::max(std::abs(height) / 2, radius), radius}};
}

void Collider::Describe(Type<Collider>& type) { type.Fields<&Collider::trigger_, &Collider::surface_>(); }
DESCRIBED(Collider);

Bounds BoxCollider::MeshBounds() const {
  const SharedMesh mesh = ShownMesh(*this);
  return mesh ? mesh->LocalBounds() : Bounds::Around(kZero, kOne);
}

Vec3 BoxCollider::Size() const { return size_ ? *size_ : MeshBounds().Size(); }
Vec3 BoxCollider::Centre() const { return centre_ ? *centre_ : size_ ? kZero : MeshBounds().Centre(); }

// Stops size and centre from following the mesh.
void BoxCollider::FixSize() {
  // The centre must come first: once size_ is set, Centre() returns zero instead of the mesh's
  // centre. For a mesh from y = 0 to 2, that would move the box down by 1.
  centre_ = Centre();
  size_ = Size();
}

void BoxCollider::SetSize(Vec3 size) {
  FixSize();
  size_ = size;
  Changed();
}

void BoxCollider::SetCentre(Vec3 centre) {
  FixSize();
  centre_ = centre;
  Changed();
}

void BoxCollider::OnWake() { FixSize(); }

std::optional<Collider::Form> BoxCollider::Measure() const {
  return Form{{.kind = ShapeKind::Box, .halfSize = HalfOf(Size() * Object()->WorldScale())},
              Object()->ToWorld(Centre()),
              Object()->Rotation()};
}

void BoxCollider::Describe(Type<BoxCollider>& type) {
  type.Extends<Collider>();
  type.Fields<&BoxCollider::size_, &BoxCollider::centre_>();
}
DESCRIBED(BoxCollider);

void SphereCollider::SetRadius(float radius) {
  radius_ = radius;
  Changed();
}

std::optional<Collider::Form> SphereCollider::Measure() const {
  const Vec3 scale = glm::abs(Object()->WorldScale());
  // A height of 0 makes the capsule a sphere.
  return Form{CapsuleSize(radius_ * std::max({scale.x, scale.y, scale.z}), 0), Object()->ToWorld(centre_),
              Object()->Rotation()};
}

void SphereCollider::Describe(Type<SphereCollider>& type) {
  type.Extends<Collider>();
  type.Fields<&SphereCollider::radius_, &SphereCollider::centre_>();
}
DESCRIBED(SphereCollider);

void CapsuleCollider::SetRadius(float radius) {
  radius_ = radius;
  Changed();
}

void CapsuleCollider::SetHeight(float height) {
  height_ = height;
  Changed();
}

void CapsuleCollider::SetAxis(CapsuleAxis axis) {
  axis_ = axis;
  Changed();
}

std::optional<Collider::Form> CapsuleCollider::Measure() const {
  const Vec3 scale = glm::abs(Object()->WorldScale());
  // Clamped because it serves as an index into the scale.
  const int along = std::clamp(static_cast<int>(axis_), 0, 2);
  // The larger scale of the other two axes. With scale (2, 1, 3) along X, the radius is multiplied
  // by 3 and the height by 2.
  const float across = std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
  // CapsuleSize puts the height on Y, so the other axes need a quarter turn, applied before the
  // object's own rotation.
  const Quat tilt = along == 1 ? kNoRotation : AngleAxis(90, along == 0 ? kForward : kRight);
  return Form{CapsuleSize(radius_ * across, height_ * scale[along]), Object()->ToWorld(centre_),
              Object()->Rotation() * tilt};
}

void CapsuleCollider::Describe(Type<CapsuleCollider>& type) {
  type.Extends<Collider>();
  type.Fields<&CapsuleCollider::radius_, &CapsuleCollider::height_, &CapsuleCollider::centre_,
              &CapsuleCollider::axis_>();
}
DESCRIBED(CapsuleCollider);

SharedMesh MeshCollider::GetMesh() const { return mesh_ ? mesh_ : ShownMesh(*this); }

void MeshCollider::SetMesh(SharedMesh mesh) {
  mesh_ = std::move(mesh);
  Changed();
}

bool MeshCollider::IsConvex() const {
  if (convex_ || IsTrigger()) return true;
  const RigidBody* body = Body();
  return body && body->State().dynamic;
}

void MeshCollider::SetConvex(bool convex) {
  convex_ = convex;
  Changed();
}

// If no mesh is shown yet, mesh_ stays null and GetMesh keeps looking.
void MeshCollider::OnWake() { mesh_ = GetMesh(); }

// The mesh isn't among the described fields, so it is copied here.
void MeshCollider::OnCopied(const Component& original) {
  mesh_ = static_cast<const MeshCollider&>(original).mesh_;
}

std::optional<Collider::Form> MeshCollider::Measure() const {
  const Quat rotation = Object()->Rotation();  // read even without a mesh, or OnMoved isn't called again
  SharedMesh mesh = GetMesh();
  if (!mesh || mesh->Coarse().indices.empty()) return {};
  Vec3 scale = Object()->WorldScale();
  for (int axis = 0; axis < 3; ++axis) {
    // Keeps the sign, so mirrored meshes stay mirrored: 0 becomes 0.0001 and -0.00001 becomes
    // -0.0001.
    scale[axis] = std::copysign(std::max(std::abs(scale[axis]), kMinMeshScale), scale[axis]);
  }
  // Must be read before the mesh is moved into the form.
  const Bounds bounds = mesh->LocalBounds();
  return Form{{IsConvex() ? ShapeKind::Hull : ShapeKind::Triangles, HalfOf(bounds.Size() * scale),
               std::move(mesh), scale},
              Object()->ToWorld(bounds.Centre()),
              rotation};
}

void MeshCollider::Describe(Type<MeshCollider>& type) {
  type.Extends<Collider>();
  type.Fields<&MeshCollider::convex_>();
}
DESCRIBED(MeshCollider);

}  // namespace engine
