/*
 * Keeps meshes in GPU buffers and draws them instanced. Of looks up the buffers for a mesh and a
 * level of detail in a cache that hangs on the mesh itself, and makes them on first use. The
 * constructors reserve the space and attach the vertex data; Fill then overwrites ranges of it.
 * Draw attaches the caller's instance buffer behind the vertex attributes, so one call can show a
 * mesh in many places.
 */
#include "engine/graphics/mesh_buffers.h"

namespace engine {
namespace {

using gpu::Attribute;

constexpr Attribute kVertexAttributes[] = {{3, Attribute::Float, offsetof(Vertex, position)},
                                           {4, Attribute::PackedNormal, offsetof(Vertex, normal)},
                                           {4, Attribute::Byte, offsetof(Vertex, red)},
                                           {4, Attribute::Byte, offsetof(Vertex, gloss)}};
constexpr Attribute kInstanceAttributes[] = {{4, Attribute::Float, 0},
                                             {4, Attribute::Float, 16},
                                             {4, Attribute::Float, 32},
                                             {4, Attribute::Float, 48}};

constexpr Attribute kUvAttribute[] = {{2, Attribute::Float, 0}};
// Vertices take locations 0 to 3 and instances 4 to 7, so the UVs come at 4 + 4 = 8.
constexpr int kUvLocation = std::size(kVertexAttributes) + std::size(kInstanceAttributes);

struct Uploaded {
  gpu::Held<MeshBuffers> byDetail[3];
};

}  // namespace

MeshInstance::MeshInstance(const Mat4& matrix, Vec4 linearTint) : tint(linearTint) {
  // glm stores columns, so matrix[3][row] is the translation. The fourth row is dropped, which
  // only suits affine matrices.
  for (int row = 0; row < 3; row++)
    rows[row] = {matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]};
}

MeshBuffers& MeshBuffers::Of(const Mesh& mesh, Detail detail) {
  if (!mesh.uploaded) mesh.uploaded = std::make_shared<Uploaded>();
  Uploaded& uploaded = *static_cast<Uploaded*>(mesh.uploaded.get());
  return uploaded.byDetail[int(detail)].GetOrMake(mesh.Data(detail));
}

MeshBuffers::MeshBuffers(const MeshData& data) : MeshBuffers(data.vertices.size(), data.indices.size()) {
  Fill(0, data.vertices);
  Fill(0, data.indices);
  if (data.uvs.empty()) return;
  uvs_.Upload(data.uvs);
  array_.Attach(uvs_, kUvLocation, sizeof(Vec2), kUvAttribute, gpu::VertexArray::Step::PerVertex);
}

MeshBuffers::MeshBuffers(size_t vertices, size_t indices) {
  vertices_.Upload(nullptr, vertices * sizeof(Vertex));
  indices_.Upload(nullptr, indices * sizeof(uint32_t));
  array_.Attach(vertices_, 0, sizeof(Vertex), kVertexAttributes, gpu::VertexArray::Step::PerVertex);
  array_.SetIndices(indices_);
}

void MeshBuffers::Fill(size_t firstVertex, std::span<const Vertex> vertices) {
  vertices_.Patch(firstVertex * sizeof(Vertex), vertices.data(), vertices.size_bytes());
}

void MeshBuffers::Fill(size_t firstIndex, std::span<const uint32_t> indices) {
  indices_.Patch(firstIndex * sizeof(uint32_t), indices.data(), indices.size_bytes());
}

void MeshBuffers::Draw(SubMesh stretch, int vertices, const gpu::Buffer& instances, size_t first,
                       size_t count) {
  if (stretch.count == 0) return;
  array_.Attach(instances, std::size(kVertexAttributes), sizeof(MeshInstance), kInstanceAttributes,
                gpu::VertexArray::Step::PerInstance, first);
  array_.DrawIndexed(stretch.first, stretch.count, vertices, count);
}

// Overwrites the indices with zeros: a triangle 0, 0, 0 has no area, and the stretches after it
// keep their places.
void MeshBuffers::Collapse(SubMesh stretch) { Fill(stretch.first, std::vector<uint32_t>(stretch.count)); }

}  // namespace engine
