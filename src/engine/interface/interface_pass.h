#pragma once

namespace engine::detail {

// Each base camera draws the canvases in the world; screen canvases are drawn over all cameras. Each of these
// passes usually takes a single draw call.
void AddInterfacePasses();

// How often the GPU drew each pixel, on average, for the screen canvases of the last drawn frame. For tests.
// A face is the opaque middle of a box, such as a window. If faces cover enough of the screen, the GPU skips
// everything behind them.
struct InterfaceCost {
  float blended = 0;       // all quads, except where faces hide them
  float withoutFaces = 0;  // the value of `blended` if faces hid nothing
  float world = 1;         // share of the screen where no face hides the world
};
InterfaceCost CostOfInterface();

}  // namespace engine::detail
