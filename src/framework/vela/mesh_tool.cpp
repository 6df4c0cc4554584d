/*
 * Measures objects by their renderers and meshes: it fits a box collider around a hierarchy, picks
 * random points above a plane, and computes areas and volumes. The box comes from renderer bounds
 * gathered recursively while the target stands at the origin; the points are drawn from the
 * plane's collider bounds and tested by raycast. Area and volume share one mesh lookup and one
 * triangle loop, and differ in the measure they pass to it.
 */
#include "framework/vela/mesh_tool.h"

#include <optional>

#include "engine/graphics/renderer.h"
#include "engine/physics/physics.h"

namespace Vela::Common {
namespace {

using engine::MeshData;

constexpr float kRayLength = 100;
constexpr int kMaxTriesPerPoint = 200;

// With `isActive`, a hidden child is skipped together with its whole subtree. The object's own
// renderer is added by ClacBounds, which doesn't test whether the object itself is active.
void RecursionClacBounds(const SceneObject* obj, std::optional<Bounds>& bounds, bool isActive) {
  for (const SceneObject* child : obj->Children()) {
    if (isActive && !child->IsActiveSelf()) continue;
    if (const auto* renderer = child->Get<engine::MeshRenderer>()) {
      // Starts from the first renderer found; starting from a box at the origin would stretch the
      // result to reach the origin.
      if (!bounds) bounds = renderer->WorldBounds();
      bounds->Include(renderer->WorldBounds());
    }
    RecursionClacBounds(child, bounds, isActive);
  }
}

Bounds ClacBounds(const SceneObject* obj, bool isActive) {
  std::optional<Bounds> bounds;
  if (const auto* renderer = obj->Get<engine::Renderer>()) bounds = renderer->WorldBounds();
  RecursionClacBounds(obj, bounds, isActive);
  return bounds.value_or(Bounds{});
}

const MeshData* MeshOf(const SceneObject* obj, const std::function<void()>& callbackError) {
  const auto* renderer = obj ? obj->Get<engine::MeshRenderer>() : nullptr;
  if (renderer && renderer->GetMesh()) return &renderer->GetMesh()->Data();
  Warn("There is no 'MeshFilter' component!");
  if (callbackError) callbackError();
  return nullptr;
}

template <class Measure>
float SumOverTriangles(const MeshData& mesh, Vec3 scale, Measure measure) {
  // Scales the corners before measuring, so an uneven scale also gives the right area.
  const auto corner = [&](size_t i) { return mesh.vertices[mesh.indices[i]].position * scale; };
  float sum = 0;
  for (const engine::SubMesh& part : mesh.subMeshes) {
    // Leftover indices that don't fill a triangle are ignored: 7 indices give two triangles.
    for (size_t i = part.first; i + 3 <= part.first + part.count; i += 3) {
      sum += measure(corner(i), corner(i + 1), corner(i + 2));
    }
  }
  return sum;
}

// Uses Heron's formula, where h is half the perimeter: sides 3, 4 and 5 give h = 6 and the root of
// 6 * 3 * 2 * 1 = 36, so 6.
float CalculateTriangleArea(Vec3 point1, Vec3 point2, Vec3 point3) {
  const float a = Distance(point1, point2);
  const float b = Distance(point2, point3);
  const float c = Distance(point3, point1);
  const float h = (a + b + c) / 2;
  return std::sqrt(std::max(h * (h - a) * (h - b) * (h - c), 0.f));  // a flat triangle can round below 0
}

// The signed volume of the tetrahedron between the triangle and `center`; the winding decides the
// sign. Over a closed, consistently wound mesh the parts outside cancel, so the total doesn't
// depend on where `center` lies.
float CalculateVolumeOfTriangle(Vec3 point1, Vec3 point2, Vec3 point3, Vec3 center) {
  return glm::dot(glm::cross(point1 - center, point2 - center), point3 - center) / 6;
}

Vec3 GetCenter(const MeshData& mesh) {
  Vec3 sum{};
  for (const engine::Vertex& vertex : mesh.vertices) sum += vertex.position;
  return mesh.vertices.empty() ? sum : sum / static_cast<float>(mesh.vertices.size());
}

}  // namespace

Bounds MeshTool::SpownCollider(SceneObject* target, bool isActive) {
  // Saves the local pose, because the world pose is overwritten for the measurement and must be
  // put back afterwards.
  const Vec3 position = target->LocalPosition();
  const Quat rotation = target->LocalRotation();
  target->SetPosition(kZero);
  target->SetRotation(kNoRotation);
  const Bounds bounds = ClacBounds(target, isActive);
  target->SetLocalPosition(position);
  target->SetLocalRotation(rotation);

  auto* collider = target->GetOrAdd<engine::BoxCollider>();
  collider->SetCentre(bounds.Centre());
  collider->SetSize(bounds.Size());
  return bounds;
}

std::vector<Vec3> MeshTool::GetRandomPointsInMesh(SceneObject* plane, int pointCounts, float height) {
  const Bounds bounds = plane->GetOrAdd<engine::MeshCollider>()->WorldBounds();
  std::vector<Vec3> points;
  // Limits the draws so that a covered plane can't loop forever: 10 points allow 2000 draws. The
  // product is 64-bit because large counts would overflow an int.
  for (int64_t draws = int64_t{pointCounts} * kMaxTriesPerPoint;
       draws > 0 && std::ssize(points) < pointCounts; --draws) {
    const Vec3 point{Random::Range(bounds.min.x, bounds.max.x), height,
                     Random::Range(bounds.min.z, bounds.max.z)};
    // The bounds are a rectangle around the plane, so the ray rejects points beside its real
    // shape, as well as those more than kRayLength above it.
    const auto hit = engine::Physics::Raycast({point, kDown}, kRayLength);
    if (hit && hit->object == plane) points.push_back(point);
  }
  return points;
}

float MeshExtend::GetArea(const SceneObject* obj, const std::function<void()>& callbackError) {
  const MeshData* mesh = MeshOf(obj, callbackError);
  return mesh ? AreaOf(*mesh, obj->WorldScale()) : -1;
}

float MeshExtend::AreaOf(const MeshData& mesh, Vec3 scale) {
  return SumOverTriangles(mesh, scale, CalculateTriangleArea);
}

float MeshExtend::GetVolume(const SceneObject* obj, const std::function<void()>& callbackError) {
  const MeshData* mesh = MeshOf(obj, callbackError);
  if (!mesh) return -1;
  const Vec3 center = GetCenter(*mesh);
  // Takes the absolute value because the winding can make the whole sum negative.
  return std::abs(SumOverTriangles(*mesh, obj->WorldScale(), [center](Vec3 a, Vec3 b, Vec3 c) {
    return CalculateVolumeOfTriangle(a, b, c, center);
  }));
}

}  // namespace Vela::Common
