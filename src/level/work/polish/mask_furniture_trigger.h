#pragma once

#include "framework/engine_names.h"

namespace engine {
class Material;
}

// Builds, as a level starts, the masks that keep a floor's shine from what lies around it: its own mesh
// becomes the ground with the polished floor cut out, or new tiles each get a thin copy of their shape.
class MaskFurnitureTrigger : public Component {
 public:
  std::shared_ptr<engine::Material> maskMaterial;  // of the tiles' masks

  // Gives the object a mesh of unshared triangles whose corners are red, green and blue.
  static void GenerateBarycentric(SceneObject* go);

  static void Describe(Type<MaskFurnitureTrigger>& type);
  void OnStart() override;

 private:
  Routine SetFurnitureMask();
  void MaskTiles();
  void MaskGround();
};
