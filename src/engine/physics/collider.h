#pragma once

#include <memory>
#include <optional>

#include "engine/physics/shape_size.h"
#include "engine/scene/scene_object.h"

namespace engine {

class RigidBody;
namespace physics {
struct Proxy;
}

// How the surface of a collider acts on dynamic bodies. When two touch, the mean of their values applies.
struct PhysicsMaterial {
  float friction = 0.6f;
  float bounce = 0;

  static void Describe(Type<PhysicsMaterial>& type);
};

// The argument of OnCollisionEnter and OnCollisionExit.
struct Collision {
  Collider* collider;  // the other collider of the contact

  SceneObject* Object() const;  // the object of that collider's rigid body, or else of the collider itself
};

// A shape that follows its object's position, rotation and scale, for queries, contacts, characters and
// dynamic bodies. It takes part while it is enabled on an active object, but the functions here always work.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  bool IsTrigger() const { return trigger_; }
  void SetTrigger(bool trigger);
  const PhysicsMaterial& Surface() const { return surface_; }
  void SetSurface(PhysicsMaterial surface);

  RigidBody* Body() const;  // the nearest enabled one on its object or above; may be null
  virtual bool IsConvex() const { return true; }
  Bounds WorldBounds() const;
  Vec3 ClosestPoint(Vec3 point) const;  // for convex colliders; `point` itself if it is inside

  static void Describe(Type<Collider>& type);
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnMoved() override;
  void OnParentChanged() override;
  void OnLayerChanged() override;

  // Only for the engine.
  struct Form {
    physics::ShapeSize size;
    Vec3 centre;
    Quat rotation;
  };
  // Returns the collider's current shape in the world, or nothing if it has none. Even then it must read the
  // object's world placement, or OnMoved isn't called again.
  virtual std::optional<Form> Measure() const = 0;
  physics::Proxy* Proxy() const { return proxy_.get(); }  // null until it is first enabled

 protected:
  void Changed();  // call this after changing size or centre
  static physics::ShapeSize CapsuleSize(float radius, float height);

 private:
  bool trigger_ = false;
  PhysicsMaterial surface_;
  std::unique_ptr<physics::Proxy> proxy_;
};

// Unless it is given a size, it takes size and centre from the mesh that its object shows, or is a unit cube
// if there is none.
class BoxCollider : public Collider {
 public:
  Vec3 Size() const;
  Vec3 Centre() const;
  void SetSize(Vec3 size);
  void SetCentre(Vec3 centre);

  static void Describe(Type<BoxCollider>& type);
  void OnWake() override;
  std::optional<Form> Measure() const override;

 private:
  void FixSize();
  Bounds MeshBounds() const;

  std::optional<Vec3> size_, centre_;
};

// Its radius is scaled by the largest of its object's three scales.
class SphereCollider : public Collider {
 public:
  float Radius() const { return radius_; }
  void SetRadius(float radius);

  static void Describe(Type<SphereCollider>& type);
  std::optional<Form> Measure() const override;

 private:
  float radius_ = 0.5f;
  Vec3 centre_{};
};

enum class CapsuleAxis { X, Y, Z };
DESCRIBED_ENUM(CapsuleAxis, X, Y, Z)

class CapsuleCollider : public Collider {
 public:
  void SetRadius(float radius);
  void SetHeight(float height);  // from tip to tip
  void SetAxis(CapsuleAxis axis);

  static void Describe(Type<CapsuleCollider>& type);
  std::optional<Form> Measure() const override;

 private:
  float radius_ = 0.5f;
  float height_ = 1;
  Vec3 centre_{};
  CapsuleAxis axis_ = CapsuleAxis::Y;
};

// Unless it is given a mesh, it uses the one that its object shows. Triangles have no inside, so a trigger or
// a part of a dynamic body is always convex. Dynamic bodies fall through colliders that aren't convex: put a
// box below a floor.
class MeshCollider : public Collider {
 public:
  std::shared_ptr<const Mesh> GetMesh() const;
  void SetMesh(std::shared_ptr<const Mesh> mesh);
  bool IsConvex() const override;
  void SetConvex(bool convex);

  static void Describe(Type<MeshCollider>& type);
  void OnWake() override;
  void OnCopied(const Component& original) override;
  std::optional<Form> Measure() const override;

 private:
  std::shared_ptr<const Mesh> mesh_;
  bool convex_ = false;
};

}  // namespace engine
