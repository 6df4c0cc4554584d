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

bool MakeNextProgram();  // compiles one before it is needed; false if all are done

// Compiles the program if necessary, activates it and sets its view.
const gpu::Program& UseProgram(ProgramName name, const glm::mat4& viewProjection);

}  // namespace engine
