#pragma once

#include <vector>

#include "engine/graphics/mesh_buffers.h"

namespace engine {

class Renderer;

// Characters and small things that cast shadows, posed on the CPU and joined into one coarse mesh. If they
// were drawn one by one, each would cost a draw call for the sun's shadow map and one for the sky's.
class CasterBatch {
 public:
  void Clear();
  void Add(const Renderer& renderer, bool isSkinned);  // stays in the batch until the next Clear
  bool IsEmpty() const { return bodies_.empty(); }

  void Draw(const gpu::Buffer& identity);  // the first call after Clear also poses the meshes

 private:
  struct Body {
    const Renderer* renderer;
    bool isSkinned;
  };

  void Pose();

  std::vector<Body> bodies_;
  std::vector<SharedMesh> joined_;  // the meshes in `posed_`, in the same order
  MeshData posed_;
  std::optional<MeshBuffers> buffers_;
  bool isPosed_ = false;
};

}  // namespace engine
