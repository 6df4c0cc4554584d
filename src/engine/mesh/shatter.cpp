/*
 * Breaks a mesh into upright shards by giving scattered points the ground nearest to them. Shatter
 * reduces the mesh to its convex outline in x and z, scatters points inside it, and cuts a copy of
 * the outline against the other points until one point's cell is left. PrismOf then raises that
 * cell to the mesh's height. Cells stay convex and counter-clockwise throughout, which the
 * triangle fans and the way they face rely on.
 */
#include "engine/mesh/shatter.h"

#include <random>

namespace engine {
namespace {

using Outline = std::vector<Vec2>;  // x and z, convex, counter-clockwise

constexpr int kCandidates = 6;    // tries per point; the one with the most room is kept, to avoid splinters
constexpr float kShrink = 0.95f;  // leaves cracks between the shards
// As a share of the outline's diagonal. Shorter sides, as on rounded corners, are merged.
constexpr float kShortestSide = 0.03f;

// Positive if c lies left of the line from a to b, zero if the three are in line.
float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

Outline OutlineOf(const Mesh& mesh) {
  std::vector<Vec2> points;
  for (const Vertex& vertex : mesh.Data().vertices) points.emplace_back(vertex.position.x, vertex.position.z);
  if (points.empty()) return {};
  std::ranges::sort(points, {}, [](Vec2 point) { return std::pair(point.x, point.y); });

  Outline hull;
  // The first pass builds one side of the hull from left to right, the second the other side from
  // the reversed points. `start` keeps the second pass from removing corners of the first. Each
  // pass drops its last point, because the other pass begins with it.
  for (int half = 0; half < 2; ++half) {
    const size_t start = hull.size();
    for (const Vec2 point : points) {
      while (hull.size() >= start + 2 && Turn(hull.end()[-2], hull.back(), point) <= 0) hull.pop_back();
      hull.push_back(point);
    }
    hull.pop_back();
    std::ranges::reverse(points);
  }
  // With a diagonal of 5, as for 4 by 3, a corner less than 0.15 from the last one kept is
  // dropped.
  const float shortest = kShortestSide * Length(Flat(mesh.LocalBounds().Size()));
  const auto surplus = std::ranges::unique(hull, [&](Vec2 a, Vec2 b) { return Distance(a, b) < shortest; });
  hull.erase(surplus.begin(), surplus.end());
  return hull;
}

Vec2 MiddleOf(const Outline& outline) {
  Vec2 sum{};
  for (const Vec2 corner : outline) sum += corner;
  return sum / static_cast<float>(outline.size());
}

std::vector<Vec2> Scatter(const Outline& outline, uint32_t seed, int count) {
  std::mt19937 numbers(seed);
  // Lies between 1/1001 and 1000/1001, so that a point lands neither on the middle nor on the rim.
  const auto share = [&] { return static_cast<float>(numbers() % 1000 + 1) / 1001; };
  const Vec2 middle = MiddleOf(outline);
  std::vector<Vec2> points;
  while (std::ssize(points) < count) {
    Vec2 best{};
    float maxRoom = -1;
    for (int i = 0; i < kCandidates; ++i) {
      const size_t side = numbers() % outline.size();
      const Vec2 onRim = Lerp(outline[side], outline[(side + 1) % outline.size()], share());
      // Area grows with the square of the distance, so without the root the points would crowd
      // around the middle. A share of 0.25 lands halfway out.
      const Vec2 candidate = Lerp(middle, onRim, std::sqrt(share()));
      float room = INFINITY;
      for (const Vec2 other : points) room = std::min(room, Distance(candidate, other));
      if (room <= maxRoom) continue;
      maxRoom = room;
      best = candidate;
    }
    points.push_back(best);
  }
  return points;
}

// Returns the part that is nearer to `own` than to `other`.
Outline Cut(const Outline& outline, Vec2 own, Vec2 other) {
  // Negative on the side of `own`. With `own` at x 0 and `other` at x 4, a corner at x 1 gives -4
  // and one at x 3 gives 4, so the side between them is cut at half its length, x 2.
  const auto beyond = [&](Vec2 point) { return glm::dot(point - (own + other) / 2.f, other - own); };
  Outline kept;
  for (size_t i = 0; i < outline.size(); ++i) {
    const Vec2 from = outline[i], to = outline[(i + 1) % outline.size()];
    if (beyond(from) <= 0) kept.push_back(from);
    if ((beyond(from) <= 0) != (beyond(to) <= 0))
      kept.push_back(Lerp(from, to, beyond(from) / (beyond(from) - beyond(to))));
  }
  return kept;
}

void AddFace(MeshData& data, Vertex look, std::span<const Vec3> corners) {
  const auto first = static_cast<uint32_t>(data.vertices.size());
  look.normal = 0;  // Mesh computes the normals
  for (const Vec3 corner : corners) {
    look.position = corner;
    data.vertices.push_back(look);
  }
  for (uint32_t i = 2; i < corners.size(); ++i)
    data.indices.insert(data.indices.end(), {first, first + i - 1, first + i});
}

Shard PrismOf(const Outline& cell, const Mesh& whole) {
  const Vec2 middle = MiddleOf(cell);
  const Vec3 rise = kUp * whole.LocalBounds().Size().y;
  const Vertex& look = whole.Data().vertices.back();  // of the first part: meshes store parts in reverse
  std::vector<Vec3> foot, top;
  // Counter-clockwise in x and z faces down, which suits the foot. The top is filled from the
  // front to reverse the order, so that it faces up.
  for (const Vec2 corner : cell) {
    foot.push_back(Vec3(corner.x - middle.x, 0, corner.y - middle.y) * kShrink);
    top.insert(top.begin(), foot.back() + rise);
  }

  MeshData data;
  AddFace(data, look, foot);
  AddFace(data, look, top);
  for (size_t i = 0; i < foot.size(); ++i) {
    const Vec3 from = foot[i], to = foot[(i + 1) % foot.size()];
    const Vec3 side[] = {from, from + rise, to + rise, to};
    AddFace(data, look, side);
  }
  return {std::make_shared<Mesh>(whole.Name() + " shard", std::move(data)),
          {middle.x, whole.LocalBounds().min.y, middle.y}};
}

}  // namespace

std::vector<Shard> Shatter(const Mesh& mesh, uint32_t seed, int pieces) {
  const Outline outline = OutlineOf(mesh);
  if (outline.size() < 3) return {};
  const std::vector<Vec2> points = Scatter(outline, seed, pieces);
  std::vector<Shard> shards;
  for (const Vec2 own : points) {
    Outline cell = outline;
    for (const Vec2 other : points) cell = Cut(cell, own, other);  // cuts nothing off if `other` is `own`
    shards.push_back(PrismOf(cell, mesh));
  }
  return shards;
}

}  // namespace engine
