#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// One of the few shapes that all models are made of. It has no size of its own: each ModelPart sets how far
// apart the corners are, and the radius of the rounded edges between them.
struct Shape {
  struct Point {
    glm::vec3 corner;  // -1 to 1
    glm::vec3 normal;
  };
  std::vector<Point> points;
  std::vector<uint32_t> indices;
};

// These return a shape that is round enough for a part with this radius or edge. `coarse` is for shadows and
// colliders.
const Shape& BoxShape(float edge, bool coarse);
const Shape& BallShape(float radius, bool coarse);
const Shape& CylinderShape(float radius, float edge, bool coarse);
const Shape& CapsuleShape(float radius, bool coarse);
const Shape& RingShape(bool coarse);
const Shape& LeafShape();   // visible from both sides
const Shape& BladeShape();  // a blade of grass, visible from both sides

// Simpler versions for the usual distance during the game, where a unit is about 125 pixels.
const Shape& LowPolyBoxShape(float edge);
const Shape& LowPolyBallShape(float radius);
const Shape& LowPolyCylinderShape(float radius, float edge);

// Rotates the outline (distance from the axis, height) about y.
Shape MakeLatheShape(std::span<const glm::vec2> outline, bool coarse);
// Extrudes the convex outline, in x and y, along z.
Shape MakePrismShape(std::span<const glm::vec2> outline);

}  // namespace engine
