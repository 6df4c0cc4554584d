#pragma once

#include <vector>

#include "engine/graphics/mesh_buffers.h"

namespace engine {

class Renderer;

// Bodies and small things that cast shadows, posed on the CPU and joined into one coarse mesh. Drawn one by
// one, each would cost a call in the shadow map and one in the sky map.
class CasterBatch {
 public:
  void Clear();
  void Add(const Renderer& renderer, bool isSkinned);  // until the next Clear
  bool IsEmpty() const { return bodies_.empty(); }

  void Draw(const gpu::Buffer& identity);  // the first call after a change poses them

 private:
  struct Body {
    const Renderer* renderer;
    bool isSkinned;
  };

  void Pose();

  std::vector<Body> bodies_;
  std::vector<SharedMesh> joined_;  // the meshes that `posed_` consists of
  MeshData posed_;
  std::optional<MeshBuffers> buffers_;
  bool isPosed_ = false;
};

}  // namespace engine
