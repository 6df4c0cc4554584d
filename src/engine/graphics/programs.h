#pragma once

#include "engine/graphics/gpu.h"

namespace engine {

enum class ProgramName {
  Solid,
  Skinned,
  Painted,
  Depth,
  SkinnedDepth,
  Height,
  SkinnedHeight,
  Blur,
  Lawn,
  Surface,
  Water,
  Field,
  Tufts,
  Ground,
  Marks,
  Count
};

// Compiles it at its first use, and gives it the view.
const gpu::Program& UseProgram(ProgramName name, const glm::mat4& viewProjection);

}  // namespace engine
