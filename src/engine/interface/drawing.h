#pragma once

#include <vector>

#include "engine/scene/maths.h"

namespace engine {

// One of the shapes that the interface shader knows, at the drawing's own size, from its centre, y up.
struct DrawnShape {
  enum class Kind { Box, Triangle, Star, Arc };

  Kind kind = Kind::Box;
  Vec2 at{}, half{};
  Vec2 grows{};            // 1 on an axis where it takes up what the rectangle has more than the drawing
  float turn = 0;          // degrees, clockwise
  float round = 0;         // radius of the corners
  Vec2 roundWithin{1e9f};  // half size of a box, growing like its own, that limits the radius too
  float blur = 0, ring = 0;
  float thick = 0, angle = 0;  // of an arc
  Color top, bottom;
  bool isBase = false;  // a shadow or lip: it stays while the face of a button sinks
  bool isTail = false;  // of a bubble: it stays while the box is kept on the screen
};

struct Drawing {
  Vec2 size{};
  bool isIcon = false;  // scales to fit its rectangle, where a widget stretches
  std::vector<DrawnShape> shapes;
};

}  // namespace engine
