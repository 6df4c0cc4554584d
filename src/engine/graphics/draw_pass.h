// Other modules draw by adding a pass when the engine starts. Inside it they use gpu.h.
#pragma once

#include <span>

#include "engine/scene/maths.h"
#include "engine/scene/project.h"

namespace engine {

class SkinnedMeshRenderer;
class Camera;
class Mesh;

struct DrawView {
  const Camera* camera = nullptr;  // null in the stages Prepare and Screen
  Mat4 view{1}, projection{1}, viewProjection{1};
  Vec3 eye{};
  glm::ivec2 pixels{};  // size of the render target
  LayerMask layers = kAllLayers;

  bool Shows(int layer) const { return layers & LayerBit(layer); }
};

enum class DrawStage {
  Prepare,    // once, before anything is drawn: requests the textures that later stages need
  Cover,      // for the screen's camera: writes the depth of interface parts that will hide the world
  Effects,    // for each camera, base or overlay, after its opaque and transparent objects
  Interface,  // for each camera, after its effects
  Screen,     // once, over everything
};

// Adds a pass for the rest of this run. The passes of a stage run in the order they were added. Each starts
// with culling off, and must set the blend and depth modes that it needs.
void AddDrawPass(DrawStage stage, void (*draw)(const DrawView& view));

// One copy of a mesh, as solid.vert reads it.
struct MeshInstance {
  Vec4 rows[3];
  Vec4 tint;  // linear; w is the glow

  MeshInstance() = default;
  explicit MeshInstance(const Mat4& matrix, Vec4 linearTint = {1, 1, 1, 0});
};

// Draws lit, opaque copies of a mesh in one call, from within a pass. They cast no shadow. If there is a
// `pose`, its bones place the mesh in the world.
void DrawInstances(const DrawView& view, const Mesh& mesh, std::span<const MeshInstance> instances,
                   const SkinnedMeshRenderer* pose = nullptr);

}  // namespace engine
