// Hands a renderer's material to the program in use.
#pragma once

#include "engine/graphics/gpu.h"

namespace engine {

class Renderer;

void SetMaskUniforms(const gpu::Program& program, const Renderer& renderer, int slot = 0);   // mask.glsl
void SetGrassUniforms(const gpu::Program& program, const Renderer& renderer, int slot = 0);  // grass.glsl
void SetUnmaskedGrassUniforms(const gpu::Program& program);  // nothing cut and nothing bare
void SetSurfaceUniforms(const gpu::Program& program, const Renderer& renderer, int slot);
void SetWaterUniforms(const gpu::Program& program, const Renderer& renderer, int slot);

}  // namespace engine
