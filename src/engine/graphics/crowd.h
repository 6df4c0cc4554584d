#pragma once

#include <vector>

#include "engine/graphics/mesh_buffers.h"

namespace engine {

class SkinnedMeshRenderer;

// Skinned bodies as the light sees them, posed on the processor into one coarse mesh. Each has its own bones,
// so drawn one by one they would cost a call in each of the light's maps.
class Crowd {
 public:
  void Clear();
  void Add(const SkinnedMeshRenderer& body);  // until the next Clear
  bool IsEmpty() const { return bodies_.empty(); }

  void Draw(const gpu::Buffer& identity);  // the first one after a change poses them

 private:
  void Pose();

  std::vector<const SkinnedMeshRenderer*> bodies_;
  std::vector<SharedMesh> joined_;  // whose triangles `posed_` holds
  MeshData posed_;
  std::optional<MeshBuffers> buffers_;
  bool isPosed_ = false;
};

}  // namespace engine
