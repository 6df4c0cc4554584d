#pragma once

#include "framework/engine_names.h"

namespace engine {
class MeshRenderer;
class PaintBrush;
}  // namespace engine

// Paints its first child, a piece of furniture with one mesh, and colours everything below its second child.
class MiniGame_PaintFurniture : public Component {
 public:
  void PlayPaint(Color color, float paintTime);  // from top to bottom; ends an earlier stroke
  void UpdateBackground(Color color);

  Ref<SceneObject> furniture;
  Ref<engine::MeshRenderer> furnitureMeshRenderer;
  Ref<engine::PaintBrush> paintSphere;
  Vec3 startPos{}, targetPos{};

  void OnStart() override;

 private:
  void FindFurniture();
  Routine Stroke(float paintTime);
};
