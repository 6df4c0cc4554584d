#pragma once

#include "engine/graphics/gpu.h"

namespace engine {

enum class ProgramName {
  Solid,
  Skinned,
  Painted,
  Pictured,
  Depth,
  SkinnedDepth,
  Height,
  SkinnedHeight,
  Blur,
  ShadowCache,
  Upscale,
  Lawn,
  Surface,
  Water,
  Field,
  Tufts,
  Blades,
  Ground,
  Marks,
  Sky,
  Leaves,
  LeavesDepth,
  LeavesHeight,
  Count
};

bool MakeNextProgram();  // ahead of its use; false when all are there

// Makes it if need be, and gives it the view.
const gpu::Program& UseProgram(ProgramName name, const glm::mat4& viewProjection);

}  // namespace engine
