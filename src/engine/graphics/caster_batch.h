#pragma once

#include <vector>

#include "engine/graphics/mesh_buffers.h"

namespace engine {

class Renderer;

// Bodies and small things as the light sees them, posed on the processor into one coarse mesh. Drawn one by
// one, each would cost a call in each of the light's maps.
class CasterBatch {
 public:
  void Clear();
  void Add(const Renderer& renderer, bool isSkinned);  // until the next Clear
  bool IsEmpty() const { return bodies_.empty(); }

  void Draw(const gpu::Buffer& identity);  // the first one after a change poses them

 private:
  struct Body {
    const Renderer* renderer;
    bool isSkinned;
  };

  void Pose();

  std::vector<Body> bodies_;
  std::vector<SharedMesh> joined_;  // whose triangles `posed_` holds
  MeshData posed_;
  std::optional<MeshBuffers> buffers_;
  bool isPosed_ = false;
};

}  // namespace engine
