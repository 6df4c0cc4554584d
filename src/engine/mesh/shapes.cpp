#include "engine/mesh/shapes.h"

#include <array>
#include <cmath>
#include <map>
#include <numbers>

namespace engine {
namespace {
using glm::radians;
using glm::vec2;
using glm::vec3;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kJoinPrecision = 4096;
constexpr int kLatheSides = 36, kCoarseLatheSides = 18, kPrismSteps = 2;
constexpr float kSmallRadius = 0.1f;
constexpr float kRingTube = 0.18f;  // width of the tube, as a share of the whole ring's width

void AddQuad(Shape& shape, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  shape.indices.insert(shape.indices.end(), {a, b, c, a, c, d});
}

// Joins equal points, drops triangles without an area and turns the others so that they face along their
// normal.
Shape Finished(const Shape& rough) {
  Shape shape;
  std::map<std::array<long, 6>, uint32_t> known;
  std::vector<uint32_t> index;
  for (const auto& [corner, normal] : rough.points) {
    std::array<long, 6> key;
    for (int i = 0; i < 3; i++) {
      key[i] = std::lround(corner[i] * kJoinPrecision);
      key[i + 3] = std::lround(normal[i] * kJoinPrecision);
    }
    const auto [found, isNew] = known.emplace(key, shape.points.size());
    if (isNew) shape.points.push_back({corner, normal});
    index.push_back(found->second);
  }
  // Returns where the point is on a slightly rounded shape, to find out which way a triangle faces. Without
  // rounding, triangles on an edge would have no area; with more, a ring's inside would face the wrong way.
  const auto position = [&](uint32_t i) {
    return shape.points[i].corner * 0.7f + shape.points[i].normal * 0.3f;
  };
  for (size_t i = 0; i < rough.indices.size(); i += 3) {
    const uint32_t a = index[rough.indices[i]];
    uint32_t b = index[rough.indices[i + 1]], c = index[rough.indices[i + 2]];
    if (a == b || b == c || a == c) continue;
    const vec3 facing = cross(position(b) - position(a), position(c) - position(a));
    if (dot(facing, shape.points[a].normal + shape.points[b].normal + shape.points[c].normal) < 0)
      std::swap(b, c);
    shape.indices.insert(shape.indices.end(), {a, b, c});
  }
  return shape;
}

// A box with rounded edges: each side is a grid whose outer `steps` rows bend over to 45 degrees.
Shape MakeBox(int steps) {
  Shape shape;
  const int rows = 2 * steps + 2;
  const vec3 axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  const auto corner = [&](int row) { return row <= steps ? -1.0f : 1.0f; };
  const auto slope = [&](int row) {
    const int bend = row <= steps ? row - steps : row - steps - 1;
    return std::tan(radians(45.0f * bend / steps));
  };
  for (int axis = 0; axis < 3; axis++) {
    for (const float side : {-1.0f, 1.0f}) {
      const vec3 out = axes[axis] * side, u = axes[(axis + 1) % 3], v = axes[(axis + 2) % 3];
      const uint32_t first = shape.points.size();
      for (int j = 0; j < rows; j++)
        for (int i = 0; i < rows; i++)
          shape.points.push_back(
              {out + u * corner(i) + v * corner(j), normalize(out + u * slope(i) + v * slope(j))});
      for (int j = 0; j + 1 < rows; j++)
        for (int i = 0; i + 1 < rows; i++) {
          const uint32_t at = first + j * rows + i;
          AddQuad(shape, at, at + 1, at + rows + 1, at + rows);
        }
    }
  }
  return Finished(shape);
}

// A box with only eight points, one in the middle of each rounded corner. That is enough for a shadow.
Shape MakeBlock() {
  Shape shape = MakeBox(1);
  for (auto& point : shape.points) point.normal = normalize(point.corner);
  return Finished(shape);
}

// Six flat sides with one strip across each edge: its normals make the edge look round.
Shape MakeBevelledBox() {
  Shape shape;
  // Returns an index in `shape.points`.
  const auto at = [](int corner, int axis) { return uint32_t(corner * 3 + axis); };
  // Each bit of `corner` is the sign of one coordinate.
  for (int corner = 0; corner < 8; corner++) {
    const vec3 signs(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    shape.indices.insert(shape.indices.end(), {at(corner, 0), at(corner, 1), at(corner, 2)});
    for (int axis = 0; axis < 3; axis++) {
      const int u = (axis + 1) % 3, v = (axis + 2) % 3, alongU = corner | 1 << u, alongV = corner | 1 << v;
      vec3 normal(0);
      normal[axis] = signs[axis];
      shape.points.push_back({signs, normal});
      if (alongU == corner) continue;
      AddQuad(shape, at(corner, axis), at(alongU, axis), at(alongU, v), at(corner, v));
      if (alongV != corner)
        AddQuad(shape, at(corner, axis), at(alongU, axis), at(alongU | alongV, axis), at(alongV, axis));
    }
  }
  return Finished(shape);
}

Shape MakeBall(int steps) {
  Shape shape = MakeBox(steps);
  for (auto& point : shape.points) point.corner = point.normal;
  return Finished(shape);
}

struct Row {
  vec2 corner, normal;  // x: distance from the axis, y: height
};

Shape Turned(const std::vector<Row>& rows, int sides, bool closed) {
  Shape shape;
  for (const Row& row : rows)
    for (int i = 0; i < sides; i++) {
      const float angle = kTurn * i / sides, x = std::cos(angle), z = std::sin(angle);
      shape.points.push_back({{row.corner.x * x, row.corner.y, row.corner.x * z},
                              {row.normal.x * x, row.normal.y, row.normal.x * z}});
    }
  const uint32_t last = (rows.size() - 1) * sides;
  for (uint32_t row = 0; row < last; row += sides)
    for (int i = 0; i < sides; i++) {
      const uint32_t next = (i + 1) % sides;
      AddQuad(shape, row + i, row + next, row + next + sides, row + i + sides);
    }
  if (closed) {
    const uint32_t top = shape.points.size(), bottom = top + 1;
    shape.points.push_back({{0, 1, 0}, {0, 1, 0}});
    shape.points.push_back({{0, -1, 0}, {0, -1, 0}});
    for (uint32_t i = 0; i < uint32_t(sides); i++) {
      const uint32_t next = (i + 1) % sides;
      shape.indices.insert(shape.indices.end(), {top, i, next, bottom, last + i, last + next});
    }
  }
  return Finished(shape);
}

Shape MakeCylinder(int sides, int steps) {
  std::vector<Row> rows;
  for (const float end : {1.0f, -1.0f})
    for (int i = 0; i <= steps; i++) {
      const float angle = radians(90.0f * (end > 0 ? steps - i : i) / steps);
      rows.push_back({{1, end}, {std::cos(angle), end * std::sin(angle)}});
    }
  return Turned(rows, sides, /*closed=*/true);
}

// A very coarse ball, for tiny things and the shadows of small ones.
Shape MakePebble() {
  const vec2 upper(0.87f, 0.5f), lower(0.87f, -0.5f);
  return Turned({{upper, upper}, {lower, lower}}, 5, /*closed=*/true);
}

// A coarse ball, for small things.
Shape MakeBerry() {
  const vec2 upper(0.71f, 0.71f), middle(1, 0), lower(0.71f, -0.71f);
  return Turned({{upper, upper}, {middle, middle}, {lower, lower}}, 7, /*closed=*/true);
}

Shape MakeRing(int around, int tube) {
  Shape shape;
  for (int i = 0; i < around; i++)
    for (int j = 0; j < tube; j++) {
      const float a = kTurn * i / around, b = kTurn * j / tube;
      const vec3 out(std::cos(a), 0, std::sin(a)), normal = out * std::cos(b) + vec3(0, std::sin(b), 0);
      shape.points.push_back({out * (1 - kRingTube) + normal * vec3(kRingTube, 1, kRingTube),
                              normalize(normal / vec3(kRingTube, 1, kRingTube))});
    }
  for (int i = 0; i < around; i++)
    for (int j = 0; j < tube; j++) {
      const int nextI = (i + 1) % around * tube, nextJ = (j + 1) % tube;
      AddQuad(shape, i * tube + j, nextI + j, nextI + nextJ, i * tube + nextJ);
    }
  return Finished(shape);
}

Shape MakeLeaf() {
  Shape shape;
  for (const vec2 p : {vec2(0, -1), vec2(0.62f, -0.35f), vec2(0.55f, 0.35f), vec2(0, 1), vec2(-0.55f, 0.35f),
                       vec2(-0.62f, -0.35f)})
    shape.points.push_back({{p.x, p.y, -0.25f * p.y * p.y}, {0, 0, 1}});
  // Adds each triangle in both windings, so that leaves are visible from both sides in a single draw call.
  for (uint32_t i = 1; i < 5; i++) shape.indices.insert(shape.indices.end(), {0, i, i + 1, 0, i + 1, i});
  return shape;
}

// A blade of grass, lit like the ground it stands on. A lawn may have thirty thousand of them.
Shape MakeBlade() {
  const vec3 up(0, 1, 0);
  return {.points = {{{-1, -1, 0}, up}, {{1, -1, 0}, up}, {up, up}}, .indices = {0, 1, 2, 0, 2, 1}};
}

// Returns a shape that is created once per process, when it is first requested.
template <auto Make, auto... Arguments>
const Shape& Kept() {
  static const Shape shape = Make(Arguments...);
  return shape;
}

template <int Sides, int Steps>
const Shape& Cylinder() {
  return Kept<MakeCylinder, Sides, Steps>();
}
}  // namespace

const Shape& BoxShape(float edge, bool coarse) {
  if (edge < 0.055f) return coarse ? Kept<MakeBlock>() : Kept<MakeBox, 1>();
  if (coarse) return edge < 0.12f ? Kept<MakeBevelledBox>() : Kept<MakeBox, 1>();
  return edge < 0.16f ? Kept<MakeBox, 2>() : Kept<MakeBox, 3>();
}

const Shape& BallShape(float radius, bool coarse) {
  if (coarse && radius < kSmallRadius) return Kept<MakePebble>();
  if (coarse && radius < 0.2f) return Kept<MakeBerry>();
  if (coarse || radius < 0.07f) return Kept<MakeBall, 1>();
  return radius < 0.26f ? Kept<MakeBall, 2>() : Kept<MakeBall, 4>();
}

const Shape& CylinderShape(float radius, float edge, bool coarse) {
  if (radius > 0.34f && edge < 0.1f)
    return coarse ? Cylinder<28, 1>() : Cylinder<56, 2>();  // with fewer sides, a table top looks angular
  if (coarse && radius < kSmallRadius) return Cylinder<5, 1>();
  if (coarse && edge < 0.06f) return Cylinder<10, 1>();
  if (coarse || radius < 0.05f) return Cylinder<10, 2>();
  return radius < 0.2f && edge < 0.06f ? Cylinder<16, 2>() : Cylinder<24, 5>();
}

const Shape& CapsuleShape(float radius, bool coarse) {
  if (coarse && radius < kSmallRadius) return Cylinder<5, 1>();
  if (radius < 0.015f) return Cylinder<6, 2>();  // thin, like the line of a smile
  if (coarse || radius < 0.05f) return Cylinder<10, 2>();
  if (radius < 0.06f) return Cylinder<16, 2>();
  return radius < 0.12f ? Cylinder<16, 3>() : Cylinder<24, 5>();
}

const Shape& LowPolyBoxShape(float edge) {
  if (edge < 0.035f) return Kept<MakeBevelledBox>();
  return edge < 0.1f ? Kept<MakeBox, 1>() : BoxShape(edge, /*coarse=*/false);
}

const Shape& LowPolyBallShape(float radius) {
  if (radius < 0.035f) return Kept<MakePebble>();
  if (radius < 0.075f) return Kept<MakeBerry>();
  if (radius < 0.14f) return Kept<MakeBall, 1>();
  return radius < 0.4f ? Kept<MakeBall, 2>() : Kept<MakeBall, 3>();
}

const Shape& LowPolyCylinderShape(float radius, float edge) {
  if (radius < 0.03f) return Cylinder<5, 1>();
  if (radius < 0.1f) return edge < 0.035f ? Cylinder<10, 1>() : Cylinder<10, 2>();
  if (radius > 0.34f) return CylinderShape(radius, edge, /*coarse=*/false);
  return edge < 0.035f ? Cylinder<16, 1>() : edge < 0.1f ? Cylinder<16, 2>() : Cylinder<16, 3>();
}

const Shape& RingShape(bool coarse) { return coarse ? Kept<MakeRing, 14, 6>() : Kept<MakeRing, 28, 10>(); }

const Shape& LeafShape() { return Kept<MakeLeaf>(); }
const Shape& BladeShape() { return Kept<MakeBlade>(); }

Shape MakeLatheShape(std::span<const vec2> outline, bool coarse) {
  std::vector<Row> rows;
  for (size_t i = 0; i < outline.size(); i++) {
    vec2 along(0);
    if (i > 0) along += normalize(outline[i] - outline[i - 1]);
    if (i + 1 < outline.size()) along += normalize(outline[i + 1] - outline[i]);
    along = normalize(along);
    rows.push_back({outline[i], {along.y, -along.x}});
  }
  return Turned(rows, coarse ? kCoarseLatheSides : kLatheSides, /*closed=*/false);
}

// The corners of the outline are rounded, like the edges at both ends.
Shape MakePrismShape(std::span<const vec2> outline) {
  const int corners = outline.size(), steps = kPrismSteps;
  const auto outward = [&](int i) {
    const vec2 side = outline[(i + 1) % corners] - outline[i % corners];
    return normalize(vec2(side.y, -side.x));
  };
  std::vector<Row> around;
  for (int i = 0; i < corners; i++)
    for (int step = 0; step <= steps; step++)
      around.push_back(
          {outline[i], normalize(mix(outward(i + corners - 1), outward(i), float(step) / steps))});

  Shape shape;
  const int count = around.size(), rows = 2 * (steps + 1);
  for (int row = 0; row < rows; row++) {
    const bool front = row <= steps;
    const float angle = radians(90.0f * (front ? steps - row : steps + 1 - row) / steps);
    for (const auto& [corner, normal] : around)
      shape.points.push_back({vec3(corner, front ? 1 : -1), vec3(normal * std::cos(angle), std::sin(angle))});
  }
  for (int row = 0; row + 1 < rows; row++)
    for (int i = 0; i < count; i++) {
      const int next = (i + 1) % count;
      AddQuad(shape, row * count + i, row * count + next, (row + 1) * count + next, (row + 1) * count + i);
    }
  for (const float end : {1.0f, -1.0f}) {
    const uint32_t first = shape.points.size();
    for (const Row& point : around) shape.points.push_back({vec3(point.corner, end), vec3(0, 0, end)});
    for (uint32_t i = 1; i + 1 < uint32_t(count); i++)
      shape.indices.insert(shape.indices.end(), {first, first + i, first + i + 1});
  }
  return Finished(shape);
}

}  // namespace engine
