#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// One of the few forms that every model is made of. It has no size: a part moves its corners apart, and the
// edge between them keeps its radius.
struct Shape {
  struct Point {
    glm::vec3 corner;  // -1 to 1
    glm::vec3 normal;
  };
  std::vector<Point> points;
  std::vector<uint32_t> indices;
};

// Each is as round as a part of these half measures needs it. `coarse` is for the shadow and the sky map.
const Shape& BoxShape(float edge, bool coarse);
const Shape& BallShape(float radius, bool coarse);
const Shape& CylinderShape(float radius, float edge, bool coarse);
const Shape& CapsuleShape(float radius, bool coarse);
const Shape& RingShape(bool coarse);
const Shape& LeafShape();   // seen from both sides
const Shape& BladeShape();  // of grass; likewise

// The same at the distance of play, where a unit is about 125 pixels.
const Shape& LowPolyBoxShape(float edge);
const Shape& LowPolyBallShape(float radius);
const Shape& LowPolyCylinderShape(float radius, float edge);

// The outline (distance from the axis, height) is turned about y.
Shape MakeLatheShape(std::span<const glm::vec2> outline, bool coarse);
// The convex outline lies in x and y and is drawn out along z.
Shape MakePrismShape(std::span<const glm::vec2> outline);

}  // namespace engine
