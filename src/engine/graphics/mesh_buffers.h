#pragma once

#include "engine/graphics/draw_pass.h"
#include "engine/graphics/gpu.h"
#include "engine/mesh/mesh.h"

namespace engine {

// A mesh on the GPU, as solid.vert reads it.
class MeshBuffers {
 public:
  static MeshBuffers& Of(const Mesh& mesh, Detail detail);  // cached with the mesh

  explicit MeshBuffers(const MeshData& data);
  MeshBuffers(size_t vertices, size_t indices);  // empty, to be filled bit by bit
  void Fill(size_t firstVertex, std::span<const Vertex> vertices);
  void Fill(size_t firstIndex, std::span<const uint32_t> indices);
  void ReplaceVertices(std::span<const Vertex> vertices) { vertices_.Upload(vertices); }
  void ReplaceIndices(std::span<const uint32_t> indices) { indices_.Upload(indices); }

  // `instances` contains MeshInstances. `vertices` is how many vertices `stretch` uses.
  void Draw(SubMesh stretch, int vertices, const gpu::Buffer& instances, size_t first = 0, size_t count = 1);
  void Collapse(SubMesh stretch);  // its triangles are no longer drawn

 private:
  gpu::Buffer vertices_, uvs_, indices_{gpu::Buffer::Kind::Indices};
  gpu::VertexArray array_;
};

}  // namespace engine
