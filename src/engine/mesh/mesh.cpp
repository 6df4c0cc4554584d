/*
 * Turns raw triangles into meshes that are ready to draw, and offers a plane and a cube. A mesh
 * made from data is completed and measured once, in its constructor, where the order matters:
 * later steps rely on the indices and sub-meshes that earlier ones checked. A mesh made from a
 * plan stores only the plan, and bakes each level of detail when it is first read.
 */
#include "engine/mesh/mesh.h"

#include <algorithm>
#include <atomic>

#include "engine/mesh/mesh_cache.h"

namespace engine {
namespace {

// Rebuilds the index list one sub-mesh after another, so indices outside all sub-meshes vanish.
// One or two left over at the end of a range do too: a range of 7 keeps two triangles at most.
void DropBrokenTriangles(MeshData& data) {
  std::vector<uint32_t> valid;
  valid.reserve(data.indices.size());
  for (int i = 0; i < std::ssize(data.subMeshes); i++) {
    const std::span<const uint32_t> indices = data.Indices(i);
    const auto first = uint32_t(valid.size());
    for (size_t at = 0; at + 2 < indices.size(); at += 3) {
      const auto triangle = indices.subspan(at, 3);
      if (std::ranges::max(triangle) < data.vertices.size())
        valid.insert(valid.end(), triangle.begin(), triangle.end());
    }
    data.subMeshes[i] = {first, uint32_t(valid.size()) - first};
  }
  // Only now, because the ranges of later sub-meshes still referred to the old list.
  data.indices = std::move(valid);
}

// The cross product grows with the triangle's area, so large triangles count for more where
// several share a vertex. Indices must be valid by now.
void ComputeNormals(MeshData& data) {
  std::vector<Vec3> sums(data.vertices.size(), Vec3(0));
  for (size_t at = 0; at < data.indices.size(); at += 3) {
    const auto corner = [&](int i) { return data.vertices[data.indices[at + i]].position; };
    const Vec3 facing = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
    for (int i = 0; i < 3; i++) sums[data.indices[at + i]] += facing;
  }
  for (size_t i = 0; i < sums.size(); i++) data.vertices[i].SetNormal(sums[i]);
}

Bounds BoundsOf(const std::vector<Vertex>& vertices) {
  if (vertices.empty()) return {};
  Vec3 low = vertices[0].position, high = low;
  for (const Vertex& vertex : vertices) {
    low = glm::min(low, vertex.position);
    high = glm::max(high, vertex.position);
  }
  return {low, high};
}

// `right` and `up` lead from the square's middle to the middles of two edges, as seen from outside.
void AddSquare(MeshData& data, Vec3 middle, Vec3 right, Vec3 up) {
  const auto first = uint32_t(data.vertices.size());
  for (const Vec2 uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
    data.vertices.push_back({.position = middle + right * (2 * uv.x - 1) + up * (2 * uv.y - 1)});
    data.uvs.push_back(uv);
  }
  // Both triangles face cross(up, right): with `up` along z and `right` along x, that is +y.
  for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) data.indices.push_back(first + corner);
}
}  // namespace

std::span<const uint32_t> MeshData::Indices(int subMesh) const {
  if (subMesh < 0 || subMesh >= std::ssize(subMeshes)) return {};
  // Limiting `first` before the subtraction keeps it from wrapping round. With 10 indices, a range
  // of 9 from 6 gives 4.
  const size_t first = std::min<size_t>(subMeshes[subMesh].first, indices.size());
  return std::span(indices).subspan(first,
                                    std::min<size_t>(subMeshes[subMesh].count, indices.size() - first));
}

uint64_t Mesh::NewNumber() {
  static std::atomic<uint64_t> last;  // other threads may create meshes, too
  return ++last;
}

Mesh::Mesh(std::string name, MeshData data) {
  if (data.subMeshes.empty()) data.subMeshes = {{0, uint32_t(data.indices.size())}};
  if (!data.uvs.empty()) data.uvs.resize(data.vertices.size(), Vec2(0));
  DropBrokenTriangles(data);
  if (std::ranges::none_of(data.vertices, &Vertex::normal)) ComputeNormals(data);
  plan_ = {std::move(name), BoundsOf(data.vertices), int(data.subMeshes.size())};
  data.parts.clear();  // no longer valid if triangles were dropped
  data_[int(Detail::Fine)] = std::move(data);
}

Mesh::Mesh(Plan plan) : plan_(std::move(plan)) {}

const MeshData& Mesh::Data(Detail detail) const {
  std::optional<MeshData>& data = data_[int(plan_.bake ? detail : Detail::Fine)];
  if (!data) data = plan_.bake(detail);
  return *data;
}

SharedMesh PlaneMesh(Vec2 size) {
  return SharedByFingerprint(Fingerprint().Add("Plane").Add(size), [&] {
    MeshData data;
    AddSquare(data, Vec3(0), {size.x / 2, 0, 0}, {0, 0, size.y / 2});
    return std::make_shared<const Mesh>("Plane", std::move(data));
  });
}

SharedMesh CubeMesh() {
  return SharedByFingerprint(Fingerprint().Add("Cube"), [] {
    MeshData data;
    for (int axis = 0; axis < 3; axis++)
      for (const float side : {-1.0f, 1.0f}) {
        Vec3 out(0);
        out[axis] = side;
        // `up` must not be parallel to `out`, or the cross product below would be zero.
        const Vec3 up = axis == 1 ? Vec3(0, 0, 1) : Vec3(0, 1, 0);
        AddSquare(data, out / 2.0f, glm::cross(out, up) / 2.0f, up / 2.0f);
      }
    return std::make_shared<const Mesh>("Cube", std::move(data));
  });
}

}  // namespace engine
