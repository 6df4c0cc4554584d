// How other modules draw: they add a pass when the engine starts and use gpu.h inside it.
#pragma once

#include <span>

#include "engine/scene/maths.h"
#include "engine/scene/project.h"

namespace engine {

class SkinnedMeshRenderer;
class Camera;
class Mesh;

struct DrawView {
  const Camera* camera = nullptr;  // none in the stage Screen
  Mat4 view{1}, projection{1}, viewProjection{1};
  Vec3 eye{};
  glm::ivec2 pixels{};  // of what is drawn into
  LayerMask layers = kAllLayers;

  bool Shows(int layer) const { return layers & LayerBit(layer); }
};

enum class DrawStage {
  Prepare,    // once, before anything is drawn: asks for the textures that it will bind
  Cover,      // for the camera on the screen: lays what will hide the world into the cleared depth
  Effects,    // for each camera, base or overlay, after its solids and see-through things
  Interface,  // for each camera, after its effects
  Screen,     // once, over everything
};

// For this run; passes of a stage run in order of adding. A pass sets the blend, depth and cull that it
// needs.
void AddDrawPass(DrawStage stage, void (*draw)(const DrawView& view));

// As the solid shader reads it.
struct MeshInstance {
  Vec4 rows[3];
  Vec4 tint;  // linear; w is the glow

  MeshInstance() = default;
  explicit MeshInstance(const Mat4& matrix, Vec4 linearTint = {1, 1, 1, 0});
};

// Inside a pass: lit, solid copies of a mesh in one call. They throw no shadow. With a `pose` its bones
// place the mesh in the world.
void DrawInstances(const DrawView& view, const Mesh& mesh, std::span<const MeshInstance> instances,
                   const SkinnedMeshRenderer* pose = nullptr);

}  // namespace engine
