#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

// The overgrown leaves of a hedge or shrub, on the object of a renderer whose material has the shader Leaves.
// Where the mask of `paintedOn` is set, they sink into the plant and reveal the trimmed model in the same
// place. Equal meshes with the same mask are drawn in one call.
class WildLeaves : public Component {
 public:
  Ref<Renderer> paintedOn;  // has a Paintable; "_CutAll" 0 on its material cuts all leaves
  float sinks = 0.8f;       // how far cut leaves sink below the sides of the mesh's box

  static void Describe(Type<WildLeaves>& type);
};

}  // namespace engine
