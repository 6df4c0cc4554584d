#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/maths.h"

namespace engine {

// The layout must match solid.vert.
struct Vertex {
  Vec3 position{0};
  uint32_t normal = 0;  // x, y, z in 10 signed bits each
  uint8_t red = 255, green = 255, blue = 255, alpha = 255;
  uint8_t gloss = 31, glow = 0;
  uint8_t shade = 128;  // 0 to 255 multiplies the colour by 0.75 to 1.25
  uint8_t bone = 0;     // index in `Mesh::Bones()`

  // Inline, because Scenery merges a hundred thousand vertices in one frame.
  Vec3 Normal() const {
    return Vec3(int32_t(normal << 22) >> 22, int32_t(normal << 12) >> 22, int32_t(normal << 2) >> 22) *
           (1 / kNormalSteps);
  }
  void SetNormal(Vec3 direction) {
    const float squared = glm::dot(direction, direction);
    SetUnitNormal(squared > 1e-30f && squared < 1e30f ? direction * (1 / std::sqrt(squared)) : kUp);
  }
  void SetUnitNormal(Vec3 unit) {
    const glm::ivec3 steps =
        glm::ivec3(glm::clamp(unit, -1.f, 1.f) * kNormalSteps + 512.5f) ^ 512;  // two's complement
    normal = steps.x | steps.y << 10 | steps.z << 20;
  }

  static constexpr float kNormalSteps = 511;
};
static_assert(sizeof(Vertex) == 24);

// A range of the index list that is drawn with one material.
struct SubMesh {
  uint32_t first = 0, count = 0;
};

// One primitive of a model. Its vertices and indices begin where those of the previous part end.
struct MeshPart {
  uint32_t vertexEnd = 0, indexEnd = 0;
  Bounds bounds;
};

enum class Detail {
  Coarse,   // for shadows and colliders
  Fine,     // for the usual distance during the game
  CloseUp,  // for icons
};

// Triangles face the side that cross(b - a, c - a) points to.
struct MeshData {
  std::vector<Vertex> vertices;
  std::vector<Vec2> uvs;  // one for each vertex, or empty
  std::vector<uint32_t> indices;
  std::vector<SubMesh> subMeshes;  // if empty, Mesh adds one with all indices
  std::vector<MeshPart> parts;     // if empty, the mesh can't be drawn in pieces

  std::span<const uint32_t> Indices(int subMesh) const;  // empty when there is no such sub-mesh
};

// The vertices of a skinned mesh are in the space of their bone, so there are no bind poses.
struct MeshBone {
  std::string name;
  float reach = 0;  // distance from the bone's origin to its farthest vertex
};
constexpr int kMaxBones = 32;

// A mesh never changes, and is shared by everything that shows it. If it is made from a recipe, its vertices
// are created when they are first read; everything else is known from the start.
class Mesh : public Asset {
 public:
  struct Plan {
    std::string name;
    Bounds bounds;
    int subMeshCount = 1;
    std::vector<MeshBone> bones{};
    std::function<MeshData(Detail)> bake{};
  };

  // Triangles with an invalid index are dropped. Normals are computed if there are none.
  Mesh(std::string name, MeshData data);
  explicit Mesh(Plan plan);

  // Identifies the mesh and its copies. Unlike an address, it is never given to another mesh.
  uint64_t Number() const { return number_; }
  const std::string& Name() const { return plan_.name; }
  const Bounds& LocalBounds() const { return plan_.bounds; }  // for a skinned mesh, in its rest pose
  int SubMeshCount() const { return plan_.subMeshCount; }
  const std::vector<MeshBone>& Bones() const { return plan_.bones; }  // empty unless skinned

  // All levels of detail have the same sub-meshes, and may even be the same data.
  const MeshData& Data(Detail detail = Detail::Fine) const;
  bool IsBaked() const { return data_[int(Detail::Fine)].has_value(); }
  const MeshData& Coarse() const { return Data(Detail::Coarse); }

  // The renderer's buffers, freed with the mesh.
  mutable std::shared_ptr<void> uploaded;
  // Geometry that its colliders share, freed with the mesh.
  mutable std::shared_ptr<void> collision;

 private:
  static uint64_t NewNumber();

  uint64_t number_ = NewNumber();
  Plan plan_;
  mutable std::optional<MeshData> data_[3];  // by Detail
};

using SharedMesh = std::shared_ptr<const Mesh>;

// White, facing up, with its middle at the origin. UVs run from 0 to 1 along x and z.
SharedMesh PlaneMesh(Vec2 size = {10, 10});
// White, 1 x 1 x 1, with sharp edges and UVs from 0 to 1 on each side.
SharedMesh CubeMesh();

}  // namespace engine
