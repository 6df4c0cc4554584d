#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "engine/physics/shape_size.h"

namespace engine::physics {

inline btVector3 ToBullet(glm::vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(glm::quat q) { return {q.x, q.y, q.z, q.w}; }
inline glm::vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline glm::quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

struct MeshGeometry;

// The distance between two convex shapes; below 0 while only their rounded skins overlap.
struct Gap {
  float distance;
  btVector3 normal;  // from the second towards the first
  btVector3 point;   // on the second
};

// Returns nothing if the shapes overlap so deeply that the shortest way out can't be found.
std::optional<Gap> GapBetween(const btConvexShape& a, const btTransform& placeA, const btConvexShape& b,
                              const btTransform& placeB);

// A collider's geometry at its place in the world. Boxes and capsules allocate nothing.
class Shape {
 public:
  Shape() = default;
  Shape(const ShapeSize& size, glm::vec3 centre, glm::quat rotation);
  Shape(const Shape&) = delete;

  void Resize(const ShapeSize& size);
  void Place(glm::vec3 centre, glm::quat rotation);

  bool StandsAt(glm::vec3 centre, glm::quat rotation) const {
    return rotation == rotation_ && centre == FromBullet(placement_.getOrigin());
  }
  const ShapeSize& Size() const { return size_; }
  const btTransform& Placement() const { return placement_; }
  const btDbvtVolume& Box() const { return box_; }
  btCollisionShape& Geometry() const { return *geometry_; }

  // Returns `point` itself if it is inside. For ShapeKind::Triangles, uses the box around the mesh.
  btVector3 ClosestPoint(const btVector3& point) const;
  bool TouchesSphere(const btVector3& centre, float radius) const;
  bool Touches(const Shape& other, float tolerance) const;

  struct RayHit {
    float fraction;
    btVector3 normal;
  };
  // A ray that starts inside doesn't hit.
  std::optional<RayHit> Raycast(const btVector3& from, const btVector3& to) const;

  // Calls `visit(const btConvexShape&)` with the whole shape or, for ShapeKind::Triangles, with each triangle
  // near `around`. All pieces are placed at `Placement()`.
  template <class Visit>
  void ForEachPiece(const btDbvtVolume& around, Visit visit) const {
    if (size_.kind != ShapeKind::Triangles) return visit(static_cast<const btConvexShape&>(*geometry_));
    ForEachTriangle(around, &visit,
                    [](void* to, const btConvexShape& piece) { (*static_cast<Visit*>(to))(piece); });
  }

  // Appends three points in the world for each triangle of a box or mesh, and nothing for round shapes.
  void AppendTriangles(std::vector<glm::vec3>& points) const;

 private:
  void ForEachTriangle(const btDbvtVolume& around, void* to,
                       void (*visit)(void*, const btConvexShape&)) const;
  bool TouchesConvex(const btConvexShape& convex, const btTransform& place, btDbvtVolume box,
                     float tolerance) const;
  bool IsSphere() const { return size_.kind == ShapeKind::Capsule && size_.halfSize.y == size_.halfSize.x; }

  btTransform placement_ = btTransform::getIdentity();
  btDbvtVolume box_;
  glm::quat rotation_{1, 0, 0, 0};
  ShapeSize size_;
  std::shared_ptr<MeshGeometry> mesh_;
  std::variant<std::monostate, btBoxShape, btCapsuleShape, btConvexPointCloudShape,
               btScaledBvhTriangleMeshShape>
      storage_;
  btCollisionShape* geometry_ = nullptr;  // points into `storage_`
};

// Calls `visit(leaf's data)` for each leaf whose box, and whose ancestors' boxes, pass `reaches`.
template <class Reaches, class Visit>
void WalkTree(const btDbvtNode* node, Reaches& reaches, Visit& visit) {
  for (; node && reaches(node->volume); node = node->childs[1]) {
    if (node->isleaf()) return visit(node->data);
    WalkTree(node->childs[0], reaches, visit);
  }
}

}  // namespace engine::physics
