#include "engine/mesh/combine.h"

#include <algorithm>
#include <cmath>

#include "engine/debug/log.h"
#include "engine/mesh/mesh_cache.h"

namespace engine {
namespace {
constexpr float kColourPower = 2.2f;
constexpr int kNoBone = -1;

const MeshData& DataOf(const Mesh& mesh, bool coarse) { return coarse ? mesh.Coarse() : mesh.Data(); }

void Widen(std::optional<Bounds>& all, const Bounds& more) {
  if (!all) all = more;
  all->Include(more);
}

void Append(const PlacedMesh& placed, const MeshData& from, MeshData& to) {
  const glm::mat3 normals = glm::transpose(glm::inverse(glm::mat3(placed.place)));
  const Vec3 tint = glm::pow(glm::max(placed.tint, 0.0f), Vec3(1 / kColourPower));
  const auto tinted = [](uint8_t channel, float by) {
    return uint8_t(std::min(channel * by + 0.5f, 255.0f));
  };
  const auto first = uint32_t(to.vertices.size());
  for (Vertex vertex : from.vertices) {
    vertex.position = Vec3(placed.place * Vec4(vertex.position, 1));
    vertex.SetNormal(normals * vertex.Normal());
    vertex.red = tinted(vertex.red, tint.r);
    vertex.green = tinted(vertex.green, tint.g);
    vertex.blue = tinted(vertex.blue, tint.b);
    to.vertices.push_back(vertex);
  }
  for (const uint32_t index : from.indices) to.indices.push_back(first + index);
  if (glm::determinant(glm::mat3(placed.place)) < 0)
    std::reverse(to.indices.end() - std::ssize(from.indices), to.indices.end());
}

struct BoundPiece : BodyPiece {
  std::vector<int> bones;  // for each bone of its own mesh: the body's, or none
};

BoundPiece Bind(const BodyPiece& piece, std::span<const std::string> skeleton, std::vector<MeshBone>& used) {
  BoundPiece bound{piece, {}};
  for (const MeshBone& bone : piece.mesh->Bones()) {
    auto place = std::ranges::find(used, bone.name, &MeshBone::name);
    if (place == used.end() && std::ranges::count(skeleton, bone.name) > 0) {
      if (used.size() < kMaxBones)
        place = used.insert(used.end(), bone);
      else
        Error("A body has too many bones; left out: ", bone.name);
    }
    if (place != used.end()) place->reach = std::max(place->reach, bone.reach);
    bound.bones.push_back(place == used.end() ? kNoBone : int(place - used.begin()));
  }
  return bound;
}

// Takes only the vertices that the piece's triangles use.
void Append(const BoundPiece& piece, const MeshData& from, MeshData& to) {
  constexpr uint32_t kNotYet = UINT32_MAX;
  std::vector<uint32_t> taken(from.vertices.size(), kNotYet);
  const auto boneOf = [&](uint32_t index) {
    const size_t own = from.vertices[index].bone;
    return own < piece.bones.size() ? piece.bones[own] : kNoBone;
  };
  const std::span<const uint32_t> indices = from.Indices(piece.subMesh);
  for (size_t at = 0; at + 2 < indices.size(); at += 3) {
    const auto triangle = indices.subspan(at, 3);
    if (std::ranges::any_of(triangle, [&](uint32_t index) { return boneOf(index) == kNoBone; })) continue;
    for (const uint32_t index : triangle) {
      if (taken[index] == kNotYet) {
        taken[index] = uint32_t(to.vertices.size());
        to.vertices.push_back(from.vertices[index]);
        to.vertices.back().bone = uint8_t(boneOf(index));
        if (!from.uvs.empty()) {
          to.uvs.resize(taken[index], Vec2(0));
          to.uvs.push_back(from.uvs[index]);
        }
      }
      to.indices.push_back(taken[index]);
    }
  }
}

MeshData BakeBody(const std::vector<BoundPiece>& pieces, int groups, bool coarse) {
  MeshData data;
  for (int group = 0; group < groups; group++) {
    const auto first = uint32_t(data.indices.size());
    for (const BoundPiece& piece : pieces)
      if (piece.group == group) Append(piece, DataOf(*piece.mesh, coarse), data);
    data.subMeshes.push_back({first, uint32_t(data.indices.size()) - first});
  }
  if (!data.uvs.empty()) data.uvs.resize(data.vertices.size(), Vec2(0));
  return data;
}
}  // namespace

SharedMesh MergeMeshes(std::string name, std::span<const PlacedMesh> meshes) {
  std::optional<Bounds> bounds;
  std::vector<PlacedMesh> all;
  for (const PlacedMesh& placed : meshes) {
    if (!placed.mesh) continue;
    Widen(bounds, placed.mesh->LocalBounds().Transformed(placed.place));
    all.push_back(placed);
  }
  Mesh::Plan plan{.name = std::move(name), .bounds = bounds.value_or(Bounds{})};
  plan.bake = [all = std::move(all)](bool coarse) {
    MeshData data;
    for (const PlacedMesh& placed : all) Append(placed, DataOf(*placed.mesh, coarse), data);
    data.subMeshes = {{0, uint32_t(data.indices.size())}};
    return data;
  };
  return std::make_shared<const Mesh>(std::move(plan));
}

SharedMesh CombineBody(std::span<const BodyPiece> pieces, std::span<const std::string> skeleton) {
  // A body holds on to its pieces, so their addresses can't come to mean other meshes while it lives.
  Fingerprint print;
  for (const BodyPiece& piece : pieces) print.Add(piece.mesh.get()).Add(piece.subMesh).Add(piece.group);
  for (const std::string& bone : skeleton) print.Add(bone);

  return SharedByFingerprint(print, [&] {
    Mesh::Plan plan{.name = "Body", .subMeshCount = 0};
    std::optional<Bounds> bounds;
    std::vector<BoundPiece> bound;
    for (const BodyPiece& piece : pieces) {
      if (!piece.mesh) continue;
      bound.push_back(Bind(piece, skeleton, plan.bones));
      Widen(bounds, piece.mesh->LocalBounds());
      plan.subMeshCount = std::max(plan.subMeshCount, piece.group + 1);
    }
    plan.bounds = bounds.value_or(Bounds{});
    plan.bake = [bound = std::move(bound), groups = plan.subMeshCount](bool coarse) {
      return BakeBody(bound, groups, coarse);
    };
    return std::make_shared<const Mesh>(std::move(plan));
  });
}

}  // namespace engine
