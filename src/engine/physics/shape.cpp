/*
 * Builds the Bullet geometry of a collider and answers overlap, closest point and ray queries
 * about it. Resize creates the geometry, and Place then puts it in the world and measures its box,
 * so a new size needs Place afterwards before the box is right. Colliders of one mesh share a
 * MeshGeometry through the mesh. Sphere tests use direct formulas where they can; other pairs go
 * through GapBetween, with triangle meshes taken one triangle at a time.
 */
#include "engine/physics/shape.h"

#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleMesh.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <LinearMath/btConvexHullComputer.h>

#include "engine/mesh/mesh.h"

namespace engine::physics {
namespace {

constexpr float kMargin = 0.01f;  // the rounded skin that the solver needs, inside the collider
constexpr int kMaxExactHullPoints = 64;
constexpr float kThinnestHull = 1e-6f;

// At most half of the smallest half size, so the core inside the margin keeps some thickness:
// 0.004 gives 0.002, and 0.5 gives the full 0.01.
float MarginOf(glm::vec3 halfSize) {
  return std::min(kMargin, std::min({halfSize.x, halfSize.y, halfSize.z}) / 2);
}

template <class Visit>
class TriangleVisitor : public btTriangleCallback {
 public:
  explicit TriangleVisitor(Visit visit) : visit_(visit) {}
  void processTriangle(btVector3* corners, int, int) override { visit_(corners); }

 private:
  Visit visit_;
};

struct NearestRayHit : btCollisionWorld::RayResultCallback {
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool normalInWorld) override {
    m_closestHitFraction = result.m_hitFraction;
    hit = {result.m_hitFraction, result.m_hitNormalLocal};
    return m_closestHitFraction;
  }
  std::optional<Shape::RayHit> hit;
};

std::optional<Shape::RayHit> RaycastBox(const btVector3& from, const btVector3& to, glm::vec3 halfSize) {
  // The fraction stays negative if the ray starts inside, which then counts as no hit.
  Shape::RayHit hit{-1, {0, 0, 0}};
  float leave = 1;
  for (int axis = 0; axis < 3; ++axis) {
    const float along = to[axis] - from[axis];
    if (along == 0) {
      if (std::abs(from[axis]) > halfSize[axis]) return {};
      continue;
    }
    // The side that the ray meets first. From x = -3 to 1 with a half size of 1, `front` is -1,
    // the ray enters at (-1 + 3) / 4 = 0.5 and leaves at 1.
    const float front = std::copysign(halfSize[axis], -along);
    if (const float enter = (front - from[axis]) / along; enter > hit.fraction) {
      hit = {enter, {0, 0, 0}};
      hit.normal[axis] = std::copysign(1.0f, -along);
    }
    leave = std::min(leave, (-front - from[axis]) / along);
  }
  if (hit.fraction < 0 || hit.fraction > leave) return {};
  return hit;
}

}  // namespace

// The collision geometry of a mesh, shared by all its colliders. Its origin is the centre of the mesh's
// bounds. Each part is created when it is first needed.
struct MeshGeometry {
  // Returns the hull of the coarse mesh, stretched to the mesh's bounds, because the coarse mesh is smaller
  // than the rounded one that is shown.
  std::vector<btVector3>& Hull(const Mesh& mesh) {
    if (!hull.empty()) return hull;
    hull = CoarseHull(mesh);
    if (hull.empty()) return hull;
    Bounds reach{FromBullet(hull[0]), FromBullet(hull[0])};
    for (const btVector3& point : hull) reach.Include(FromBullet(point));
    // Bounds of 2 and a coarse hull of 1.9 give a stretch of about 1.05. The lower limit avoids a
    // division by zero for a flat mesh.
    const Vec3 stretch = mesh.LocalBounds().Size() / glm::max(reach.Size(), kThinnestHull);
    for (btVector3& point : hull) point = ToBullet((FromBullet(point) - reach.Centre()) * stretch);
    return hull;
  }

  static std::vector<btVector3> CoarseHull(const Mesh& mesh) {
    std::vector<btVector3> points;
    for (const Vertex& vertex : mesh.Coarse().vertices) {
      points.push_back(ToBullet(vertex.position - mesh.LocalBounds().Centre()));
    }
    // An empty mesh returns here too, before points[0] is read.
    if (points.size() <= kMaxExactHullPoints) return points;

    btConvexHullComputer exact;
    exact.compute(&points[0].x(), sizeof(btVector3), static_cast<int>(points.size()), /*shrink=*/0,
                  /*shrinkClamp=*/0);
    btConvexPointCloudShape cloud(&exact.vertices[0], exact.vertices.size(), {1, 1, 1});
    cloud.setMargin(0);
    btShapeHull rough(&cloud);
    // The exact hull can still have many points. btShapeHull then samples it in a fixed set of
    // directions; if that fails, the exact hull is used.
    if (exact.vertices.size() > kMaxExactHullPoints && rough.buildHull(0)) {
      return {rough.getVertexPointer(), rough.getVertexPointer() + rough.numVertices()};
    }
    return {&exact.vertices[0], &exact.vertices[0] + exact.vertices.size()};
  }

  btBvhTriangleMeshShape& Tree(const Mesh& mesh) {
    if (tree) return *tree;
    const MeshData& data = mesh.Coarse();
    const auto corner = [&](size_t index) {
      return ToBullet(data.vertices[data.indices[index]].position - mesh.LocalBounds().Centre());
    };
    for (size_t i = 0; i + 2 < data.indices.size(); i += 3) {
      triangles.addTriangle(corner(i), corner(i + 1), corner(i + 2));
    }
    return tree.emplace(&triangles, /*useQuantizedAabbCompression=*/true);
  }

  std::vector<btVector3> hull;
  // The tree refers to these triangles without copying them, so they are declared before it and
  // destroyed after it.
  btTriangleMesh triangles;
  std::optional<btBvhTriangleMeshShape> tree;
};

// Returns the distance, and the normal and nearest point on the second shape. Without a
// penetration solver, shapes that overlap deeply give no result, which TouchesConvex takes as
// touching.
std::optional<Gap> GapBetween(const btConvexShape& a, const btTransform& placeA, const btConvexShape& b,
                              const btTransform& placeB) {
  btVoronoiSimplexSolver simplex;
  btGjkPairDetector detector(&a, &b, &simplex, nullptr);
  btGjkPairDetector::ClosestPointInput input;
  input.m_transformA = placeA;
  input.m_transformB = placeB;
  btPointCollector result;
  detector.getClosestPoints(input, result, nullptr);
  if (!result.m_hasResult) return {};
  return Gap{result.m_distance, result.m_normalOnBInWorld, result.m_pointInWorld};
}

Shape::Shape(const ShapeSize& size, glm::vec3 centre, glm::quat rotation) {
  Resize(size);
  Place(centre, rotation);
}

// Creates the geometry again each time. If it were only scaled, an object that grows into view from size 0
// would keep a broken shape.
void Shape::Resize(const ShapeSize& size) {
  size_ = size;
  const glm::vec3 half = size.halfSize;
  if (size.mesh) {
    if (!size.mesh->collision) size.mesh->collision = std::make_shared<MeshGeometry>();
    mesh_ = std::static_pointer_cast<MeshGeometry>(size.mesh->collision);
  }
  switch (size.kind) {
    case ShapeKind::Box:
      geometry_ = &storage_.emplace<btBoxShape>(ToBullet(half));
      geometry_->setMargin(MarginOf(half));
      break;
    case ShapeKind::Capsule:
      // Bullet takes the distance between the centres of the caps: a radius of 0.5 and a half
      // height of 1 give 1.
      geometry_ = &storage_.emplace<btCapsuleShape>(half.x, 2 * (half.y - half.x));
      break;
    case ShapeKind::Hull: {
      // Bullet keeps a pointer to these points, so mesh_ has to live as long as the shape.
      std::vector<btVector3>& points = mesh_->Hull(*size.mesh);
      // Bullet adds the margin outside the points, so they are shrunk first: a half size of 0.5 is
      // scaled by 0.98 to 0.49, and the margin adds 0.01.
      const btVector3 scale = ToBullet(size.meshScale * (half - MarginOf(half)) / half);
      auto& hull = storage_.emplace<btConvexPointCloudShape>(points.data(), static_cast<int>(points.size()),
                                                             scale, /*computeAabb=*/false);
      // Calculates the box without the margin, because Bullet adds the margin when it returns the box.
      hull.setMargin(0);
      hull.recalcLocalAabb();
      hull.setMargin(MarginOf(half));
      geometry_ = &hull;
      break;
    }
    case ShapeKind::Triangles:
      geometry_ =
          &storage_.emplace<btScaledBvhTriangleMeshShape>(&mesh_->Tree(*size.mesh), ToBullet(size.meshScale));
      break;
  }
}

void Shape::Place(glm::vec3 centre, glm::quat rotation) {
  rotation_ = rotation;
  placement_ = btTransform(ToBullet(rotation), ToBullet(centre));
  if (size_.kind != ShapeKind::Capsule) return geometry_->getAabb(placement_, box_.tMins(), box_.tMaxs());
  const float radius = size_.halfSize.x;
  // Half the axis between the caps. Bullet's own box for a turned capsule is larger than needed,
  // as it surrounds the turned box of the capsule.
  const btVector3 end = placement_.getBasis().getColumn(1) * (size_.halfSize.y - radius);
  box_ = btDbvtVolume::FromCE(placement_.getOrigin(), end.absolute() + btVector3(radius, radius, radius));
}

// A point inside the shape is returned unchanged, so TouchesSphere finds a distance of exactly 0
// even for a radius of 0, as Raycast needs.
btVector3 Shape::ClosestPoint(const btVector3& point) const {
  const btVector3 half = ToBullet(size_.halfSize);
  const btVector3 local = placement_.invXform(point);
  if (size_.kind == ShapeKind::Hull) {
    const auto gap = GapBetween(btSphereShape(0), btTransform(btMatrix3x3::getIdentity(), point),
                                static_cast<const btConvexShape&>(*geometry_), placement_);
    return gap && gap->distance > 0 ? gap->point : point;
  }
  if (size_.kind == ShapeKind::Capsule) {
    const float reach = half.y() - half.x();
    const btVector3 onAxis(0, std::clamp(local.y(), -reach, reach), 0);
    const float distance = local.distance(onAxis);
    // Here the distance exceeds the radius, so it isn't zero. With a radius of 0.5 and a point 2
    // from the axis, the offset is scaled by 0.25.
    return distance <= half.x() ? point : placement_(onAxis + (local - onAxis) * (half.x() / distance));
  }
  btVector3 inside = local;
  inside.setMax(-half);
  inside.setMin(half);
  return inside.distance2(local) == 0 ? point : placement_(inside);
}

bool Shape::TouchesSphere(const btVector3& centre, float radius) const {
  // ClosestPoint has no case for triangles, so these are measured one by one.
  if (size_.kind != ShapeKind::Triangles) return ClosestPoint(centre).distance2(centre) <= radius * radius;
  return TouchesConvex(btSphereShape(radius), btTransform(btMatrix3x3::getIdentity(), centre),
                       btDbvtVolume::FromCR(centre, radius), 0);
}

bool Shape::Touches(const Shape& other, float tolerance) const {
  if (other.IsSphere())
    return TouchesSphere(other.placement_.getOrigin(), other.size_.halfSize.x + tolerance);
  if (IsSphere()) return other.TouchesSphere(placement_.getOrigin(), size_.halfSize.x + tolerance);
  if (other.size_.kind == ShapeKind::Triangles) {
    // Two triangle meshes never touch. One against a convex shape is turned round, because the
    // cast below needs `other` to be convex.
    return size_.kind != ShapeKind::Triangles && other.Touches(*this, tolerance);
  }
  return TouchesConvex(static_cast<const btConvexShape&>(*other.geometry_), other.placement_, other.box_,
                       tolerance);
}

bool Shape::TouchesConvex(const btConvexShape& convex, const btTransform& place, btDbvtVolume box,
                          float tolerance) const {
  box.Expand({tolerance, tolerance, tolerance});
  if (!Intersect(box, box_)) return false;
  bool touches = false;
  ForEachPiece(box, [&](const btConvexShape& piece) {
    if (touches) return;
    const std::optional<Gap> gap = GapBetween(convex, place, piece, placement_);
    touches = !gap || gap->distance <= tolerance;
  });
  return touches;
}

std::optional<Shape::RayHit> Shape::Raycast(const btVector3& from, const btVector3& to) const {
  if (size_.kind == ShapeKind::Box) {
    std::optional<RayHit> hit =
        RaycastBox(placement_.invXform(from), placement_.invXform(to), size_.halfSize);
    if (hit) hit->normal = placement_.getBasis() * hit->normal;
    return hit;
  }
  // A ray that starts inside hits nothing. Triangle meshes are just a surface and have no inside.
  if (size_.kind != ShapeKind::Triangles && TouchesSphere(from, 0)) return {};

  // Casts only the part of the ray near the shape, because long rays are less precise.
  const float length = from.distance(to);
  // `middle` is where the ray passes the box's centre. On a ray of 100 with the centre at 50 and a
  // half diagonal of 2, this casts from 0.4799 to 0.5201.
  const float middle = (box_.Center() - from).dot(to - from) / (length * length);
  const float reach = (box_.Extents().length() + kMargin) / length;
  const float first = std::clamp(middle - reach, 0.0f, 1.0f), last = std::clamp(middle + reach, 0.0f, 1.0f);
  // Both were clamped to the same end, so the shape lies entirely behind the start or beyond the
  // end.
  if (first == last) return {};

  NearestRayHit nearest;
  nearest.m_flags = btTriangleRaycastCallback::kF_UseGjkConvexCastRaytest;
  btCollisionObject object;
  object.setWorldTransform(placement_);
  const btMatrix3x3& upright = btMatrix3x3::getIdentity();
  btCollisionWorld::rayTestSingle(btTransform(upright, from.lerp(to, first)),
                                  btTransform(upright, from.lerp(to, last)), &object, geometry_, placement_,
                                  nearest);
  if (nearest.hit) nearest.hit->fraction = std::lerp(first, last, nearest.hit->fraction);
  return nearest.hit;
}

void Shape::ForEachTriangle(const btDbvtVolume& around, void* to,
                            void (*visit)(void*, const btConvexShape&)) const {
  btVector3 low, high;
  // The triangles are stored unplaced, so the box is moved into their space. If the shape is
  // turned, the box grows and may let in a few more triangles.
  btTransformAabb(around.Mins(), around.Maxs(), 0, placement_.inverse(), low, high);
  TriangleVisitor visitor([&](const btVector3* corners) {
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    // Without a margin, distances are measured to the triangle itself. It exists just for the
    // visit.
    triangle.setMargin(0);
    visit(to, triangle);
  });
  static_cast<const btConcaveShape*>(geometry_)->processAllTriangles(&visitor, low, high);
}

void Shape::AppendTriangles(std::vector<glm::vec3>& points) const {
  if (size_.kind == ShapeKind::Capsule) return;
  // A box has no mesh of its own and uses the cube, scaled to its full size.
  const SharedMesh mesh = size_.mesh ? size_.mesh : CubeMesh();
  const glm::vec3 scale = size_.mesh ? size_.meshScale : size_.halfSize * 2.0f;
  const MeshData& data = mesh->Coarse();
  for (const uint32_t index : data.indices) {
    const glm::vec3 local = (data.vertices[index].position - mesh->LocalBounds().Centre()) * scale;
    points.push_back(FromBullet(placement_(ToBullet(local))));
  }
}

}  // namespace engine::physics
