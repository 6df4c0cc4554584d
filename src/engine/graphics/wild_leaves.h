#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

// The shaggy coat of a hedge or shrub, beside a renderer whose material has the shader Leaves. Where the mask
// of `paintedOn` is set, its vertices sink into the plant and bare the trimmed model that stands in the same
// place. Equal meshes with one mask are drawn in one call.
class WildLeaves : public Component {
 public:
  Ref<Renderer> paintedOn;  // a sheet with a Paintable; "_CutAll" 0 on its material cuts all
  float sinks = 0.8f;       // how far below the sides of the mesh's box

  static void Describe(Type<WildLeaves>& type);
};

}  // namespace engine
