// Sets the uniforms of the program in use from a renderer's material.
#pragma once

#include "engine/graphics/gpu.h"
#include "engine/graphics/renderer.h"

namespace engine {

class WildLeaves;

// The mask that a renderer shows, as mask.glsl reads it.
struct ShownMask {
  explicit ShownMask(const Renderer& renderer, int slot = 0);
  // Returns how far the player's work is done in the box: the lowest and the highest value, from 0 to 1.
  Vec2 WorkedUnder(const Bounds& box) const;

  const Texture* texture;  // may be null
  MaskFrame frame;
  Vec2 scale;
  Vec2 worked;  // factor and offset that turn the mask's alpha into the progress of the work
  Vec3 wave;    // at the end of a day, everything in this circle is drawn as done: x, z, radius
};

// If the mesh has UVs, binds the material's mask, which must exist; otherwise a transparent texture.
void SetPictureUniforms(const gpu::Program& program, const Renderer& renderer, int slot = 0);
void SetMaskUniforms(const gpu::Program& program, const Renderer& renderer, int slot = 0);   // mask.glsl
void SetGrassUniforms(const gpu::Program& program, const Renderer& renderer, int slot = 0);  // grass.glsl
void SetUnmaskedGrassUniforms(const gpu::Program& program);  // for grass without cut or bare areas
void SetSurfaceUniforms(const gpu::Program& program, const Renderer& renderer, int slot);
void SetLeavesUniforms(const gpu::Program& program, const WildLeaves& leaves, const Mesh& mesh);
void SetWaterUniforms(const gpu::Program& program, const Renderer& renderer, int slot);

}  // namespace engine
