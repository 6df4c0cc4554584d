/*
 * Joins the coarse meshes of the added renderers into one vertex and index list, with positions
 * already in the world, and draws it in one call. The expected order is Clear, Add for each body,
 * then Draw as often as needed. The joined mesh outlives Clear, so an unchanged list of meshes
 * needs only new positions.
 */
#include "engine/graphics/caster_batch.h"

#include "engine/graphics/renderer.h"

namespace engine {

void CasterBatch::Clear() {
  bodies_.clear();
  isPosed_ = false;
}

// Keeps only a pointer, so the renderer must live until the batch has been posed.
void CasterBatch::Add(const Renderer& renderer, bool isSkinned) { bodies_.push_back({&renderer, isSkinned}); }

void CasterBatch::Pose() {
  const bool areTheSame = std::ranges::equal(bodies_, joined_, [](const Body& body, const SharedMesh& mesh) {
    return body.renderer->GetMesh() == mesh;
  });
  if (!areTheSame) {
    joined_.clear();
    posed_.indices.clear();
    uint32_t first = 0;
    for (const Body& body : bodies_) {
      const MeshData& data = joined_.emplace_back(body.renderer->GetMesh())->Coarse();
      // Shifts each index past the meshes before it: after a mesh of 100 vertices, index 0 becomes
      // 100.
      for (const uint32_t index : data.indices) posed_.indices.push_back(first + index);
      first += data.vertices.size();
    }
    posed_.vertices.resize(first);
  }

  Vertex* to = posed_.vertices.data();
  for (const auto& [renderer, isSkinned] : bodies_) {
    const Mesh& mesh = *renderer->GetMesh();
    if (!isSkinned) {
      const Mat4& place = renderer->Object()->WorldMatrix();
      for (const Vertex& vertex : mesh.Coarse().vertices) (to++)->position = place * Vec4(vertex.position, 1);
      continue;
    }
    std::array<Mat4, kMaxBones> bones{};
    // The cast relies on isSkinned being true only for a SkinnedMeshRenderer.
    for (size_t bone = 0; bone < std::min(mesh.Bones().size(), bones.size()); bone++)
      bones[bone] = static_cast<const SkinnedMeshRenderer*>(renderer)->BoneMatrix(bone);
    for (const Vertex& vertex : mesh.Coarse().vertices)
      (to++)->position = bones[vertex.bone % kMaxBones] * Vec4(vertex.position, 1);
  }

  if (!buffers_) {
    buffers_.emplace(posed_);
    return;
  }
  buffers_->ReplaceVertices(posed_.vertices);
  if (!areTheSame) buffers_->ReplaceIndices(posed_.indices);
}

void CasterBatch::Draw(const gpu::Buffer& identity) {
  // Bodies added after the first Draw aren't posed until Clear resets the flag.
  if (!std::exchange(isPosed_, true)) Pose();
  buffers_->Draw({0, uint32_t(posed_.indices.size())}, posed_.vertices.size(), identity);
}

}  // namespace engine
