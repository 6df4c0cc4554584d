#pragma once

namespace engine::detail {

// Each base camera draws the canvases in the world; screen canvases are drawn over all cameras. Each of these
// passes usually takes a single draw call.
void AddInterfacePasses();

// How often the GPU drew each pixel, on average, for the screen canvases of the last drawn frame. For tests.
struct InterfaceCost {
  float blended = 0;       // all quads, except where opaque faces hide them
  float withoutFaces = 0;  // the value of `blended` if faces hid nothing
  float world = 1;         // share of the world's pixels that are still drawn
};
InterfaceCost CostOfInterface();

}  // namespace engine::detail
