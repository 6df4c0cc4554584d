#pragma once

#include "framework/engine_names.h"

namespace engine {
class Material;
}

// When a level starts, builds the masks that keep a floor's shine off its surroundings. Either this object's
// mesh becomes the ground with the polished floor cut out, or masks shaped like tiles cover the new floor.
class MaskFurnitureTrigger : public Component {
 public:
  std::shared_ptr<engine::Material> maskMaterial;  // for the tiles' masks

  // Gives the object a mesh whose triangles share no vertices, and have a red, a green and a blue corner.
  static void GenerateBarycentric(SceneObject* go);

  static void Describe(Type<MaskFurnitureTrigger>& type);
  void OnStart() override;

 private:
  Routine SetFurnitureMask();
  void MaskTiles();
  void MaskGround();
};
