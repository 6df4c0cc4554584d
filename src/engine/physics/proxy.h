#pragma once

#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"

// What the physics knows of colliders and bodies. Each belongs to its component, which takes it out of the
// world's lists when it is switched off; that is why plain pointers are safe here.
namespace engine::physics {

struct Body;

struct Proxy {
  explicit Proxy(Collider& of, uint32_t number) : collider(of), id(number) {}

  bool IsIn() const { return leaf != nullptr; }
  bool IsDynamic() const;

  Shape shape;
  Collider& collider;
  const uint32_t id;           // in the order of making; gives queries and contacts their order
  btDbvtNode* leaf = nullptr;  // none while it takes no part
  int layer = 0;
  bool trigger = false;
  bool character = false;
  Body* body = nullptr;
  // Of its body, else of the capsule that it hangs below; only compared.
  const SceneObject* carrier = nullptr;

  bool stale = false;    // waits to be measured again
  bool regroup = true;   // and to look for its body
  bool changed = false;  // since the last contact pass
  bool moved = false;    // likewise, and by its placement
  int contactCount = 0;

  std::unique_ptr<btRigidBody> obstacle;  // stands for it among the dynamic bodies, unless it is part of one
  btTransform inBody;                     // else its place in that body's frame
};

struct Body {
  explicit Body(RigidBody& of) : component(of) {}

  RigidBody& component;
  std::vector<Proxy*> members;
  bool dynamic = false;
  Vec3 velocity{}, angularVelocity{};

  // What the game has done to a dynamic body since the last step.
  bool retuned = false, woken = false, moved = false;

  std::unique_ptr<btCompoundShape> compound;  // unless it is exactly one solid collider
  std::unique_ptr<btRigidBody> simulated;     // none until the next step, after its form has changed
  btTransform objectInBody;
  Vec3 position{};  // of its object, as the solver knows it
  Quat rotation = kNoRotation;
};

inline bool Proxy::IsDynamic() const { return body && body->dynamic; }

}  // namespace engine::physics
