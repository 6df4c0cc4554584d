#include "engine/mesh/part_baking.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {
using glm::cross;
using glm::normalize;
using Kind = ModelPart::Kind;

constexpr Rgb kLeafCore{0x3E, 0x7F, 0x55}, kLeafFoot{0x3E, 0x8A, 0x52}, kLeafTip{0xE4, 0xF0, 0x8A};
constexpr float kLeafWidth = 1 / 2.5f;     // half a leaf's width, as a share of its size
constexpr float kGoldenAngle = 2.399963f;  // radians from leaf to leaf, so that they never form rows
constexpr int kLeavesPerCoarseLeaf = 6;    // a shadow shows one leaf in six: enough for a ragged edge
constexpr float kCrownCore = 0.93f;        // size of the dark core (see Core), as a share of the crown's
constexpr float kHedgeCore = 0.06f;        // distance from the dark core's sides to the hedge's
constexpr float kSmallRing = 0.15f;
constexpr float kCoreShade = 0.16f, kLeafShade = 0.1f;

uint8_t Byte(float share) { return uint8_t(ToInt(Clamp01(share) * 255 + 0.5f)); }

// Returns a shade that is darker at the foot of a part. `height` runs from -1 to 1.
uint8_t ShadeAt(float shade, float height) { return Byte(0.5f + 2 * shade * (height - 0.2f)); }

float ScaleOf(const Mat4& place) {
  return std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
}

float Largest(Vec3 half) { return std::max({half.x, half.y, half.z}); }

// Writes shapes into a mesh, with the transform of one part.
class Baker {
 public:
  Baker(const ModelPart& part, MeshData& to)
      : place_(part.place),
        normals_(glm::transpose(glm::inverse(glm::mat3(part.place)))),
        mirrored_(glm::determinant(glm::mat3(part.place)) < 0),
        bone_(part.bone),
        to_(to) {}

  void AddSolid(const Shape& shape, const ModelPart& part) {
    Vertex vertex = Painted(part.colour, part.gloss, part.glow);
    const Vec3 half = part.half, inner = half - part.edge;
    const float slope = part.taper * std::max(half.x, half.z) / half.y;
    AddTriangles(shape);
    for (const auto& [corner, outward] : shape.points) {
      Vec3 point = corner * inner + outward * part.edge;
      Vec3 normal = part.edge > 0 ? outward : normalize(outward / half);
      const float height = point.y / half.y;
      if (part.taper != 0) {
        point.x *= 1 + part.taper * height;
        point.z *= 1 + part.taper * height;
        normal.y -= slope * glm::length(Vec2(normal.x, normal.z));
      }
      vertex.position = Vec3(place_ * Vec4(point, 1));
      vertex.SetNormal(normals_ * normal);
      vertex.shade = ShadeAt(part.shade, height);
      to_.vertices.push_back(vertex);
      if (!part.picture) continue;
      const Vec4 shown = *part.picture;
      const Vec2 share = glm::clamp(Vec2(point) / Vec2(half), -1.f, 1.f) * 0.5f + 0.5f;
      to_.uvs.push_back(glm::mix(Vec2(shown.x, shown.y), Vec2(shown.z, shown.w), share));
    }
  }

  // The whole leaf takes the normal of the surface it sits on, which makes a crown look soft.
  void AddLeaf(Vec3 at, Vec3 side, Vec3 along, Vec3 normal, Vec3 size, Rgb colour) {
    Vertex vertex = Painted(colour, 0, 0);
    vertex.SetNormal(normals_ * normal);
    const glm::mat3 axes(side * size.x, along * size.y, normal * size.z);
    AddTriangles(LeafShape());
    for (const Shape::Point& point : LeafShape().points) {
      vertex.position = Vec3(place_ * Vec4(at + axes * point.corner, 1));
      vertex.shade = ShadeAt(kLeafShade, point.corner.y);
      to_.vertices.push_back(vertex);
    }
  }

 private:
  Vertex Painted(Rgb colour, float gloss, float glow) const {
    return {.red = colour.r,
            .green = colour.g,
            .blue = colour.b,
            .gloss = Byte(gloss),
            .glow = Byte(glow),
            .bone = bone_};
  }

  // Adds the triangles for the points that are appended next.
  void AddTriangles(const Shape& shape) {
    const auto first = uint32_t(to_.vertices.size());
    const auto added = to_.indices.insert(to_.indices.end(), shape.indices.begin(), shape.indices.end());
    for (uint32_t& index : std::span(added, to_.indices.end())) index += first;
    if (mirrored_) std::reverse(added, to_.indices.end());
  }

  Mat4 place_;
  glm::mat3 normals_;
  bool mirrored_;
  uint8_t bone_;
  MeshData& to_;
};

// The dark body between the leaves. It is added after them, so that the GPU can skip the areas they hide.
ModelPart Core(const ModelPart& part, Vec3 half, float darker) {
  return {
      .half = half, .edge = part.edge, .colour = MixRgb(part.colour, kLeafCore, darker), .shade = kCoreShade};
}

// Covers a ball with leaves, placed along a spiral that runs down from its top.
void BakeCrown(const ModelPart& part, bool coarse, Baker& baker) {
  const Rgb foot = MixRgb(part.colour, kLeafFoot, 0.38f), tip = MixRgb(part.colour, kLeafTip, 0.3f);
  const float size = part.leaves.size * kLeafWidth;
  const int count = coarse ? part.leaves.count / kLeavesPerCoarseLeaf : part.leaves.count;
  SeededRandom random{part.leaves.seed};
  for (int i = 0; i < count; i++) {
    const float height = 1 - 2 * (float(i) + 0.5f) / float(count);
    if (height < -0.75f) break;  // nobody sees the underside
    const float angle = float(i) * kGoldenAngle, radius = std::sqrt(1 - height * height);
    const Vec3 out(radius * std::cos(angle), height, radius * std::sin(angle));
    const Vec3 at = out * part.half * random.Next(0.93f, 1.02f), normal = normalize(out / part.half);
    const Vec3 tilt{random.Next(-0.5f, 0.5f), random.Next(-0.4f, 0.4f), random.Next(-0.5f, 0.5f)};
    const Vec3 side = normalize(cross(Vec3(0, 1, 0) - normal * normal.y * 0.6f + tilt, normal));
    // The leaf's upper end leans inwards.
    const Vec3 along = normalize(cross(normal, side) * 0.75f - normal * 0.35f);
    const float light = std::clamp(height * 0.5f + 0.5f + random.Next(-0.25f, 0.25f), 0.0f, 1.0f);
    const float width = size * random.Next(0.75f, 1.15f);
    baker.AddLeaf(at, side, along, normal, {width, size * 1.25f, size}, MixRgb(foot, tip, light));
  }

  const ModelPart core = Core(part, part.half * kCrownCore, 0.25f);
  const float coreRadius = Largest(core.half) * ScaleOf(part.place);
  baker.AddSolid(coarse ? BallShape(coreRadius, /*coarse=*/true) : LowPolyBallShape(coreRadius), core);
}

// Whether the hedge is cut at this point. The reach of a cut varies a little for each leaf, to avoid a hard
// line.
bool IsTrimmed(const ModelPart& hedge, Vec2 at, SeededRandom& random) {
  return std::ranges::any_of(hedge.leaves.done, [&](const ModelPart::Stroke& stroke) {
    const Vec2 line = stroke.to - stroke.from, offset = at - stroke.from;
    const float share =
        std::clamp(glm::dot(offset, line) / std::max(glm::dot(line, line), 1e-6f), 0.0f, 1.0f);
    return glm::length(offset - line * share) < stroke.reach + random.Next(-0.06f, 0.06f);
  });
}

struct HedgeSpot {
  Vec3 at, normal;
  Vec3 across, up;  // the edges of one cell on this side of the hedge
};

Vec3 HedgeLeafSide(Vec3 normal, SeededRandom& random) {
  const Vec3 upwards{random.Next(-0.5f, 0.5f), 1, random.Next(-0.5f, 0.5f)};
  return normalize(cross(upwards - normal * normal.y * 0.7f, normal));
}

float HedgeLeafLight(const ModelPart& hedge, Vec3 at, SeededRandom& random) {
  return std::clamp(0.5f + 0.25f * at.y / hedge.half.y + random.Next(-0.28f, 0.28f), 0.0f, 1.0f);
}

void AddWildLeaf(const ModelPart& hedge, const HedgeSpot& spot, SeededRandom& random, Baker& baker) {
  const Vec3 at = spot.at;
  const float size = hedge.leaves.size * kLeafWidth;
  const float waves = 0.5f + 0.25f * std::sin(at.x * 2.1f + std::sin(at.y * 1.7f) * 1.3f) +
                      0.25f * std::sin(at.y * 2.9f + at.x * 1.3f + at.z * 2);
  const float sticksOut = hedge.leaves.wild * (waves * 0.8f + random.Next(0, 0.35f));
  Vec3 normal = spot.normal;
  if (hedge.leaves.wild > 0)
    normal = normalize(normal + Vec3(std::cos(at.x * 2.1f), std::cos(at.y * 2.9f + at.x), 0) * 0.28f);
  const Vec3 side = HedgeLeafSide(normal, random);
  const Vec3 along = normalize(cross(normal, side) * 0.75f + normal * random.Next(-0.45f, 0.25f));
  const Rgb colour = MixRgb(MixRgb(hedge.colour, kLeafFoot, 0.42f), MixRgb(hedge.colour, kLeafTip, 0.26f),
                            HedgeLeafLight(hedge, at, random));
  baker.AddLeaf(at + normal * sticksOut, side, along, normal,
                size * Vec3(random.Next(0.86f, 1.32f), 1.45f, 1), colour);
}

// Fills one cell of a trimmed area with two leaves, side by side and almost flat against the hedge.
void AddTrimmedLeaves(const ModelPart& hedge, const HedgeSpot& spot, SeededRandom& random, Baker& baker) {
  const Rgb foot = MixRgb(hedge.leaves.trimmed, kLeafFoot, 0.2f);
  const Rgb tip = MixRgb(hedge.leaves.trimmed, kLeafTip, 0.22f);
  const Vec3 at = spot.at + spot.normal * random.Next(-0.02f, 0.01f);
  const Vec3 side = HedgeLeafSide(spot.normal, random);
  const Vec3 along = normalize(cross(spot.normal, side) * 0.95f - spot.normal * 0.12f);
  const Vec3 size = hedge.leaves.size * kLeafWidth * Vec3(random.Next(0.68f, 1.04f), 1.1f, 1);
  const Vec3 beside = spot.across * (random.Next() < 0.5f ? -0.55f : 0.55f) + spot.up * 0.5f;
  for (const Vec3 place : {at, at + beside})
    baker.AddLeaf(place, side, along, spot.normal, size,
                  MixRgb(foot, tip, HedgeLeafLight(hedge, at, random)));
}

// A rounded box with a leaf in each cell of its front, top and sides.
void BakeHedge(const ModelPart& part, bool coarse, Baker& baker) {
  constexpr struct {
    Vec3 out, across, up;
  } kSides[] = {{{0, 0, -1}, {1, 0, 0}, {0, 1, 0}},
                {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},
                {{-1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
                {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}}};
  const Vec3 half = part.half;
  const float gap = part.leaves.size * kLeafWidth * part.leaves.gap;
  SeededRandom random{part.leaves.seed};
  for (const auto& [out, across, up] : kSides) {
    const float width = glm::dot(half, across), height = glm::dot(half, up);
    const int columns = std::max(1, int(2 * width / gap)), rows = std::max(1, int(2 * height / gap));
    for (int cell = 0; cell < columns * rows; cell += coarse ? kLeavesPerCoarseLeaf : 1) {
      const float x = ((float(cell % columns) + random.Next()) / float(columns) * 2 - 1) * width;
      const float y = ((float(cell / columns) + random.Next()) / float(rows) * 2 - 1) * height;
      const Vec3 onBox = out * half + across * x + up * y;
      const Vec3 inner = glm::clamp(onBox, part.edge - half, half - part.edge);
      const Vec3 normal = glm::length(onBox - inner) > 1e-4f ? normalize(onBox - inner) : out;
      const HedgeSpot spot{inner + normal * part.edge, normal, across * gap, up * gap};
      if (IsTrimmed(part, Vec2(spot.at), random))
        AddTrimmedLeaves(part, spot, random, baker);
      else
        AddWildLeaf(part, spot, random, baker);
    }
  }
  baker.AddSolid(BoxShape(1, coarse), Core(part, part.half - kHedgeCore, 0.45f));
}
}  // namespace

void BakePart(const ModelPart& part, Detail detail, MeshData& to) {
  Baker baker(part, to);
  const bool coarse = detail == Detail::Coarse, lowPoly = detail == Detail::Fine;
  const float scale = ScaleOf(part.place), edge = part.edge * scale;
  const float radius = (part.kind == Kind::Cylinder ? part.half.x : Largest(part.half)) * scale;
  switch (part.kind) {
    case Kind::Box:
      return baker.AddSolid(lowPoly ? LowPolyBoxShape(edge) : BoxShape(edge, coarse), part);
    case Kind::Cylinder:
      return baker.AddSolid(
          lowPoly ? LowPolyCylinderShape(radius, edge) : CylinderShape(radius, edge, coarse), part);
    case Kind::Capsule:
      return baker.AddSolid(lowPoly ? LowPolyCylinderShape(edge, edge) : CapsuleShape(edge, coarse), part);
    case Kind::Ball:
      return baker.AddSolid(lowPoly ? LowPolyBallShape(radius) : BallShape(radius, coarse), part);
    case Kind::Ring:
      return baker.AddSolid(RingShape(coarse || (lowPoly && radius < kSmallRing)), part);
    case Kind::Blade:
      return baker.AddSolid(BladeShape(), part);
    case Kind::Lathe:
    case Kind::Prism:
      return baker.AddSolid(coarse ? part.outline->coarse : part.outline->fine, part);
    case Kind::Crown:
      return BakeCrown(part, coarse, baker);
    case Kind::Hedge:
      return BakeHedge(part, coarse, baker);
  }
}

float LeafOverhang(const ModelPart& part) {
  const float leaf = part.leaves.size * kLeafWidth;
  if (part.kind == Kind::Crown) return leaf * 0.9f + Largest(part.half) * 0.02f;
  return part.kind == Kind::Hedge ? leaf * 1.45f + part.leaves.wild * 1.15f : 0;
}

}  // namespace engine
