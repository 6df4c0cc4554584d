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

struct Uploaded {
  gpu::Held<MeshBuffers> fine, coarse;
};

}  // namespace

MeshInstance::MeshInstance(const Mat4& matrix, Vec4 linearTint) : tint(linearTint) {
  for (int row = 0; row < 3; row++)
    rows[row] = {matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]};
}

MeshBuffers& MeshBuffers::Of(const Mesh& mesh, Detail detail) {
  if (!mesh.uploaded) mesh.uploaded = std::make_shared<Uploaded>();
  Uploaded& uploaded = *static_cast<Uploaded*>(mesh.uploaded.get());
  return (detail == Detail::Fine ? uploaded.fine : uploaded.coarse).GetOrMake(DataOf(mesh, detail));
}

MeshBuffers::MeshBuffers(const MeshData& data) {
  vertices_.Upload(data.vertices);
  indices_.Upload(data.indices);
  array_.Attach(vertices_, 0, sizeof(Vertex), kVertexAttributes, gpu::VertexArray::Step::PerVertex);
  array_.SetIndices(indices_);
}

void MeshBuffers::Draw(SubMesh stretch, int vertices, const gpu::Buffer& instances, size_t first,
                       size_t count) {
  if (stretch.count == 0) return;
  array_.Attach(instances, std::size(kVertexAttributes), sizeof(MeshInstance), kInstanceAttributes,
                gpu::VertexArray::Step::PerInstance, first);
  array_.DrawIndexed(stretch.first, stretch.count, vertices, count);
}

void MeshBuffers::Collapse(SubMesh stretch) {
  const std::vector<uint32_t> zeros(stretch.count);
  indices_.Patch(stretch.first * sizeof(uint32_t), zeros.data(), zeros.size() * sizeof(uint32_t));
}

}  // namespace engine
