/*
 * Poses skinned meshes on the CPU and draws them as one mesh. Bodies are collected after Clear,
 * and the first Draw calls Pose, which writes world positions into a joined vertex list. The
 * triangles are rebuilt only when the sequence of meshes changes.
 */
#include "engine/graphics/crowd.h"

#include "engine/graphics/renderer.h"

namespace engine {

void Crowd::Clear() {
  bodies_.clear();
  isPosed_ = false;
}

void Crowd::Add(const SkinnedMeshRenderer& body) { bodies_.push_back(&body); }

void Crowd::Pose() {
  // Compares meshes, not bodies, so another body with the same mesh can take a place without new
  // indices.
  const bool areTheSame = std::ranges::equal(
      bodies_, joined_, [](const auto* body, const SharedMesh& mesh) { return body->GetMesh() == mesh; });
  if (!areTheSame) {
    joined_.clear();
    posed_.indices.clear();
    uint32_t first = 0;
    for (const SkinnedMeshRenderer* body : bodies_) {
      const MeshData& data = joined_.emplace_back(body->GetMesh())->Coarse();
      for (const uint32_t index : data.indices) posed_.indices.push_back(first + index);
      first += data.vertices.size();
    }
    posed_.vertices.resize(first);
  }

  Vertex* to = posed_.vertices.data();
  for (const SkinnedMeshRenderer* body : bodies_) {
    const Mesh& mesh = *body->GetMesh();
    std::array<Mat4, kMaxBones> bones{};
    for (size_t bone = 0; bone < std::min(mesh.Bones().size(), bones.size()); bone++)
      bones[bone] = body->BoneMatrix(bone);
    // Walks the vertices in the order in which they were joined. The remainder keeps the bone
    // number inside the array.
    for (const Vertex& vertex : mesh.Coarse().vertices)
      (to++)->position = bones[vertex.bone % kMaxBones] * Vec4(vertex.position, 1);
  }

  // New buffers already hold these vertices and indices.
  if (!buffers_) {
    buffers_.emplace(posed_);
    return;
  }
  buffers_->ReplaceVertices(posed_.vertices);
  if (!areTheSame) buffers_->ReplaceIndices(posed_.indices);
}

void Crowd::Draw(const gpu::Buffer& identity) {
  if (!std::exchange(isPosed_, true)) Pose();
  buffers_->Draw({0, uint32_t(posed_.indices.size())}, posed_.vertices.size(), identity, 0, 1);
}

}  // namespace engine
