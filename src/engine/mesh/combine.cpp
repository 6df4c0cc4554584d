/*
 * Merges the pieces of a body into one mesh with a common list of bones and one sub-mesh per
 * group. CombineBody makes a fingerprint of its input and passes it on with a builder, which binds
 * each piece to the common bones and collects bounds and groups. Vertices are copied only in the
 * bake function that it stores in the plan, separately for each detail requested.
 */
#include "engine/mesh/combine.h"

#include <algorithm>
#include <ranges>

#include "engine/debug/log.h"
#include "engine/mesh/mesh_cache.h"
#include "engine/mesh/recipe.h"

namespace engine {
namespace {
constexpr int kNoBone = -1;

struct BoundPiece : BodyPiece {
  std::vector<int> bones;  // for each bone of the piece's mesh: index in the body, or kNoBone
};

BoundPiece Bind(const BodyPiece& piece, std::span<const std::string> skeleton, std::vector<MeshBone>& used) {
  BoundPiece bound{piece, {}};
  for (const MeshBone& bone : piece.mesh->Bones()) {
    // `used` grows from piece to piece, so bones of the same name share one index.
    auto found = std::ranges::find(used, bone.name, &MeshBone::name);
    if (found == used.end() && std::ranges::count(skeleton, bone.name) > 0) {
      if (used.size() < kMaxBones)
        found = used.insert(used.end(), bone);
      else
        Error("A body has too many bones; left out: ", bone.name);
    }
    if (found != used.end()) found->reach = std::max(found->reach, bone.reach);
    bound.bones.push_back(found == used.end() ? kNoBone : int(found - used.begin()));
  }
  return bound;
}

void Multiply(Vertex& vertex, Vec3 tint) {
  // The conversion to whole numbers cuts off fractions, so 0.5 is added to round: 255 * 0.5
  // becomes 128. The upper limit keeps a tint above 1 from overflowing.
  const Rgb colour(glm::min(Vec3(vertex.red, vertex.green, vertex.blue) * tint + 0.5f, 255.f));
  vertex.red = colour.r;
  vertex.green = colour.g;
  vertex.blue = colour.b;
}

// Appends the piece's triangles and only the vertices that they use.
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
    // One corner without a bone in the body drops the whole triangle.
    if (std::ranges::any_of(triangle, [&](uint32_t index) { return boneOf(index) == kNoBone; })) continue;
    for (const uint32_t index : triangle) {
      // Corners that share a vertex go on sharing it: the first use copies it, later ones reuse
      // the new index.
      if (taken[index] == kNotYet) {
        taken[index] = uint32_t(to.vertices.size());
        Vertex& vertex = to.vertices.emplace_back(from.vertices[index]);
        vertex.bone = uint8_t(boneOf(index));
        if (piece.tint != kOne) Multiply(vertex, piece.tint);
        if (!from.uvs.empty()) {
          // Pieces without uvs add none, so the gap is filled first. After 10 such vertices, this
          // one has index 10: the list grows to 10 and then gets its own entry.
          to.uvs.resize(taken[index], kNoPicture);
          const Vec2 uv = from.uvs[index], corner(piece.picture), size(piece.picture.z, piece.picture.w);
          // Moves the uv into the piece's part of the picture: 0.5 with corner 0.25 and size 0.5
          // stays 0.5.
          to.uvs.push_back(uv.x < 0 || size == Vec2(0) ? kNoPicture : corner + uv * size);
        }
      }
      to.indices.push_back(taken[index]);
    }
  }
}

MeshData BakeBody(const std::vector<BoundPiece>& pieces, int groups, Detail detail) {
  MeshData data;
  for (int group = 0; group < groups; group++) {
    const auto first = uint32_t(data.indices.size());
    for (const BoundPiece& piece : pieces | std::views::reverse)  // clothes first: they hide the skin below
      if (piece.group == group) Append(piece, piece.mesh->Data(detail), data);
    // Added even for a group without triangles, so that a sub-mesh's index equals its group.
    data.subMeshes.push_back({first, uint32_t(data.indices.size()) - first});
  }
  // Covers pieces without uvs at the end; uvs are either absent or one per vertex.
  if (!data.uvs.empty()) data.uvs.resize(data.vertices.size(), kNoPicture);
  return data;
}
}  // namespace

SharedMesh CombineBody(std::span<const BodyPiece> pieces, std::span<const std::string> skeleton) {
  Fingerprint print;
  // Whatever affects the result must be added here, or different bodies would get the same
  // fingerprint. A piece without a mesh counts as 0.
  for (const BodyPiece& piece : pieces)
    print.Add(piece.mesh ? piece.mesh->Number() : 0)
        .Add(piece.subMesh)
        .Add(piece.group)
        .Add(piece.tint)
        .Add(piece.picture);
  for (const std::string& bone : skeleton) print.Add(bone);

  return SharedByFingerprint(print, [&] {
    Mesh::Plan plan{.name = "Body", .subMeshCount = 0};
    std::optional<Bounds> bounds;
    std::vector<BoundPiece> bound;
    for (const BodyPiece& piece : pieces) {
      if (!piece.mesh) continue;
      bound.push_back(Bind(piece, skeleton, plan.bones));
      if (!bounds) bounds = piece.mesh->LocalBounds();
      bounds->Include(piece.mesh->LocalBounds());
      // Groups count from 0, so the highest group 2 means 3 sub-meshes.
      plan.subMeshCount = std::max(plan.subMeshCount, piece.group + 1);
    }
    plan.bounds = bounds.value_or(Bounds{});
    // Captures by value, because the bake may run after the caller's spans are gone.
    plan.bake = [bound = std::move(bound), groups = plan.subMeshCount](Detail detail) {
      return BakeBody(bound, groups, detail);
    };
    return std::make_shared<const Mesh>(std::move(plan));
  });
}

}  // namespace engine
