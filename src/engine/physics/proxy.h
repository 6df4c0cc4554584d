#pragma once

#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"

// The physics engine's data about colliders and bodies. Each belongs to its component, which takes it out of
// the world's lists when it is disabled; that is why plain pointers are safe here.
namespace engine::physics {

struct Body;

struct Proxy {
  explicit Proxy(Collider& of, uint32_t number) : collider(of), id(number) {}

  bool IsIn() const { return leaf != nullptr; }
  bool IsDynamic() const;

  Shape shape;
  Collider& collider;
  const uint32_t id;           // in order of creation; queries and contacts are sorted by it
  btDbvtNode* leaf = nullptr;  // null while it isn't in the tree
  int layer = 0;
  bool trigger = false;
  bool character = false;
  Body* body = nullptr;
  // The object with its rigid body or, without one, with its character capsule. Only used for comparisons.
  const SceneObject* carrier = nullptr;

  bool stale = false;    // must be measured again
  bool regroup = true;   // must look for its body again
  bool changed = false;  // since the last contact pass
  bool moved = false;    // since the last contact pass, in position or rotation
  int contactCount = 0;

  std::unique_ptr<btRigidBody> obstacle;  // the collider in the solver, unless it is part of a dynamic body
  btTransform inBody;                     // its transform within that dynamic body
};

struct Body {
  explicit Body(RigidBody& of) : component(of) {}

  RigidBody& component;
  std::vector<Proxy*> members;
  bool dynamic = false;
  Vec3 velocity{}, angularVelocity{};

  // Changes to a dynamic body that the solver doesn't know yet.
  bool retuned = false, woken = false, moved = false;

  std::unique_ptr<btCompoundShape> compound;  // null if the body is a single solid collider
  std::unique_ptr<btRigidBody> simulated;     // null from a change of its shape until the next step
  btTransform objectInBody;
  Vec3 position{};  // of its object, as the solver knows it
  Quat rotation = kNoRotation;
};

inline bool Proxy::IsDynamic() const { return body && body->dynamic; }

}  // namespace engine::physics
