/*
 * Punches a hole through a slab by working on its rectangle in x and z and giving it height again
 * at the end. Subtract flattens the cutter's triangles and takes them one by one out of the list
 * of pieces left so far. Without splits a piece along the edges of a triangle by means of LeftOf,
 * and AddPrism extrudes what remains. Straight cuts keep the pieces convex, as the fans in AreaOf
 * and AddPrism need.
 */
#include "engine/mesh/subtract.h"

namespace engine {
namespace {

constexpr float kMinArea = 1e-5f;

using Polygon = std::vector<Vec2>;  // convex, anticlockwise in x and z

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Positive if anticlockwise, negative if clockwise, and zero for fewer than three corners, so an
// empty polygon is allowed.
float AreaOf(const Polygon& polygon) {
  float twice = 0;
  for (size_t i = 2; i < polygon.size(); ++i)
    twice += Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]);
  return twice / 2;
}

Polygon LeftOf(const Polygon& polygon, Vec2 from, Vec2 to) {
  Polygon left;
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    const float sideA = Cross(to - from, a - from), sideB = Cross(to - from, b - from);
    if (sideA >= 0) left.push_back(a);
    // The product is zero for a corner on the line, so that corner isn't added a second time.
    // Sides of 3 and -1 put the cut at 0.75 of the way.
    if (sideA * sideB < 0) left.push_back(glm::mix(a, b, sideA / (sideA - sideB)));
  }
  return left;
}

// Returns the piece without the hole, in several parts: each edge of the hole splits off everything beyond
// it.
std::vector<Polygon> Without(const Polygon& piece, const Polygon& hole) {
  std::vector<Polygon> kept;
  Polygon rest = piece;
  // For a 4 by 4 piece and the hole (1, 1), (3, 1), (1, 3), the edges split off areas of 4, 7.5
  // and 2.5. The remaining 2 is the overlap with the hole and is dropped.
  for (size_t i = 0; i < hole.size(); ++i) {
    const Vec2 from = hole[i], to = hole[(i + 1) % hole.size()];
    if (Polygon beyond = LeftOf(rest, to, from); AreaOf(beyond) > kMinArea) kept.push_back(std::move(beyond));
    rest = LeftOf(rest, from, to);
  }
  if (AreaOf(rest) > kMinArea) return kept;
  return {piece};  // the hole is beside the piece
}

void AddTriangle(MeshData& mesh, Vec3 a, Vec3 b, Vec3 c) {
  for (const Vec3 corner : {a, b, c}) {
    mesh.indices.push_back(mesh.vertices.size());
    mesh.vertices.push_back({.position = corner});
  }
}

void AddPrism(MeshData& mesh, const Polygon& outline, float bottom, float top) {
  const auto at = [&](size_t i, float y) {
    const Vec2 corner = outline[i % outline.size()];
    return Vec3(corner.x, y, corner.y);
  };
  for (size_t i = 0; i < outline.size(); ++i) {
    AddTriangle(mesh, at(i, bottom), at(i, top), at(i + 1, top));
    AddTriangle(mesh, at(i, bottom), at(i + 1, top), at(i + 1, bottom));
    // The caps are fans around corner 0, so their first triangle needs corners 1 and 2.
    if (i < 2) continue;
    AddTriangle(mesh, at(0, top), at(i, top), at(i - 1, top));
    AddTriangle(mesh, at(0, bottom), at(i - 1, bottom), at(i, bottom));
  }
}

}  // namespace

SharedMesh Subtract(const Bounds& slab, const Mesh& cutter, const Mat4& cutterPlace) {
  std::vector<Polygon> pieces = {{{slab.min.x, slab.min.z},
                                  {slab.max.x, slab.min.z},
                                  {slab.max.x, slab.max.z},
                                  {slab.min.x, slab.max.z}}};

  const MeshData& data = cutter.Data();
  for (size_t first = 0; first + 3 <= data.indices.size(); first += 3) {
    Polygon hole;
    // Swapping the last two corners makes a triangle that faces up anticlockwise in x and z, so
    // its area is positive. One that faces down comes out negative.
    for (const size_t corner : {0, 2, 1}) {
      const Vec3 place = cutterPlace * Vec4(data.vertices[data.indices[first + corner]].position, 1);
      hole.emplace_back(place.x, place.z);
    }
    // Only uses the triangles that face up. Together they cover the cutter's whole outline.
    if (AreaOf(hole) <= kMinArea) continue;
    // Takes the old pieces out of the list first, because the loop refills it with their remains.
    for (const Polygon& piece : std::exchange(pieces, {}))
      std::ranges::move(Without(piece, hole), std::back_inserter(pieces));
  }

  MeshData result;
  for (const Polygon& piece : pieces) AddPrism(result, piece, slab.min.y, slab.max.y);
  return std::make_shared<Mesh>("subtracted", std::move(result));
}

}  // namespace engine
