#pragma once

namespace engine::detail {

// Canvases in the world are drawn by each base camera, screen canvases over all cameras: one call each,
// unless they hold more pictures than one call can bind, or 3D objects.
void AddInterfacePasses();

// What the last picture's screen canvases asked of a graphics chip, in whole screens. For tests.
struct InterfaceCost {
  float blended = 0;       // all quads, but for what lies behind solid faces
  float withoutFaces = 0;  // if nothing were hidden
  float world = 1;         // the share of the world that is still worked out
};
InterfaceCost CostOfInterface();

}  // namespace engine::detail
