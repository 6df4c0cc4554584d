#pragma once

#include <vector>

#include "engine/scene/maths.h"

namespace engine {

// One of the shapes that the interface shader can draw. Positions are relative to the centre of the drawing,
// y up. Positions and sizes apply while the drawing has its original size.
struct DrawnShape {
  enum class Kind { Box, Triangle, Star, Arc };  // numbered as in interface.frag

  Kind kind = Kind::Box;
  Vec2 at{}, half{};
  Vec2 grows{};            // 1 on an axis where the shape stretches along with the drawing
  float turn = 0;          // degrees, clockwise
  float round = 0;         // radius of the corners
  Vec2 roundWithin{1e9f};  // upper limit for `round`: half the size of the whole widget
  float blur = 0, ring = 0;
  float thick = 0, angle = 0;  // only for arcs
  Color top, bottom;
  bool isBase = false;  // a shadow or a button's rim, which stays in place while the button's face sinks
  bool isTail = false;  // the tail of a bubble, which stays in place when the box is moved onto the screen
};

struct Drawing {
  Vec2 size{};
  bool isIcon = false;  // scales to fit its rectangle; widgets stretch instead
  std::vector<DrawnShape> shapes;
};

}  // namespace engine
