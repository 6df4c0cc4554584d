#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/gpu.h"

struct ImDrawData;

namespace engine {

// Draws the debug interface. Only create it while there is a GL context.
class DebugGuiRenderer {
 public:
  DebugGuiRenderer();

  void Draw(const ImDrawData& data, bool atlasChanged);

 private:
  gpu::Program program_{"debug_gui.vert", "debug_gui.frag"};
  gpu::Buffer vertices_;
  gpu::Buffer indices_{gpu::Buffer::Kind::Indices};
  gpu::VertexArray array_;
  std::optional<gpu::Texture> atlas_;
  std::vector<uint32_t> wideIndices_;
};

}  // namespace engine
