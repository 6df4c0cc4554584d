/*
 * Expands the records of model files into the placements and parts that a mesh is built from.
 * ModelNode::Spots turns a node's `count` into one CopySpot per copy, scattered at random or laid
 * out in rows, and Walls::Parts turns wall lines into boxes. Both leave their record unchanged,
 * and Spots starts a new random sequence from the seed on each call, so the same description gives
 * the same copies again. The Read methods accept the short forms of a value, and the Describe
 * methods list the fields that can be read from JSON.
 */
#include "engine/mesh/model_node.h"

#include <nlohmann/json.hpp>

#include <algorithm>

#include "engine/assets/describe.h"
#include "engine/mesh/recipe.h"

namespace engine {
namespace {
// Also limits the posts of a railing in Walls::Parts. CopyCount::Read repeats the number in its
// error text, so change both together.
constexpr int kMaxCopies = 20000;
// Limits the work when `apart` or the areas leave too little room. Scattered then returns fewer
// spots than `count` asks for.
constexpr int kScatterTries = 9000;
constexpr uint32_t kCopySeed = 5;
constexpr float kPostStep = 0.36f;
constexpr float kWallGloss = 0.03f, kWallShade = 0.05f;

// A rectangle holds the smallest x and z, then the largest x and z. Points on its border count as
// inside.
bool IsWithin(const std::vector<Vec4>& rectangles, Vec3 point) {
  return std::ranges::any_of(rectangles, [&](Vec4 area) {
    return point.x >= area.x && point.x <= area.z && point.z >= area.y && point.z <= area.w;
  });
}

// Offsets start at the node, but the rectangles are in its parent's space, so the node's position
// is added first. An empty `within` allows every place, and `without` wins where the two overlap.
bool IsAllowed(const ModelNode& node, Vec3 offset) {
  const Vec3 point = node.at + offset;
  return (node.within.empty() || IsWithin(node.within, point)) && !IsWithin(node.without, point);
}

// Draws random spots and keeps those that fit, until there are `columns` of them; `rows` has no
// effect here. Both `from` and `to` must be set.
std::vector<CopySpot> Scattered(const ModelNode& node, SeededRandom random) {
  std::vector<CopySpot> spots;
  for (int tries = 0; tries < kScatterTries && std::ssize(spots) < node.count->columns; tries++) {
    // Braces make the numbers be drawn from left to right. With parentheses the compiler could
    // choose the order, and existing scatters might change.
    const Vec3 point{random.Next(node.from->x, node.to->x), 0, random.Next(node.from->y, node.to->y)};
    const CopySpot spot{point - Flat(node.at), random.Next(0, 360), random.Next(0.85f, 1.15f),
                        random.Next(1 - node.vary, 1 + node.vary)};
    const auto isNear = [&](const CopySpot& other) {
      return Distance(other.offset, spot.offset) < node.apart;
    };
    // Rejected spots have used up their random numbers too, so a change to the areas or to `apart`
    // doesn't alter the candidates, just which of them are kept.
    if (IsAllowed(node, spot.offset) && std::ranges::none_of(spots, isNear)) spots.push_back(spot);
  }
  return spots;
}

// Every cell draws four random numbers, even if it stays empty. So nodes with equal seeds get the same
// numbers for each cell, and can share out the cells between them (see `one` in content/README.md).
std::vector<CopySpot> InRows(const ModelNode& node, SeededRandom random) {
  std::vector<CopySpot> spots;
  const auto [columns, rows] = *node.count;
  for (int cell = 0; cell < columns * rows; cell++) {
    const int column = cell % columns, row = cell / columns;
    const float light = random.Next(-1, 1);
    // These two numbers are unused, but without them all existing grids would look different.
    random.Next();
    random.Next();
    const float choice = random.Next();
    // In a grid, columns run along x and rows along z, and the step's y is ignored. A single row
    // uses the whole step, so it can climb: step (1, 0.2, 0) puts column 3 at (3, 0.6, 0).
    const Vec3 offset = node.step * (rows > 1 ? Vec3(column, 0, row) : Vec3(float(column)));
    if (!IsAllowed(node, offset) || (node.chess && (column + row) % 2 != *node.chess)) continue;
    // `one` is [index, number of groups]. With [2, 3], a choice of 0.7 gives 2.1, so group 2, and
    // the cell is kept. The default [0, 1] has one group that takes every cell.
    if (ToInt(choice * node.one.y) != ToInt(node.one.x)) continue;
    // Derived from `choice`, because another draw would shift the numbers of all later cells. A
    // choice of 0.5 gives 3.65, whose fraction 0.65 falls in quarter 2: a turn of 180 degrees.
    const float quarters = node.quarter ? std::floor(std::fmod(choice * 7.3f, 1.0f) * 4) : 0;
    spots.push_back({offset, 90 * quarters, 1, 1 + light * node.vary});
  }
  return spots;
}
}  // namespace

std::vector<CopySpot> ModelNode::Spots() const {
  if (!count) return {CopySpot{}};
  const SeededRandom random{seed.value_or(kCopySeed)};
  return from && to ? Scattered(*this, random) : InRows(*this, random);
}

std::vector<PartNode> Walls::Parts(const JsonPlace& source) const {
  const Paint ivory{"ivory"};
  std::vector<PartNode> parts;
  const auto box = [&](Vec3 size, float edge, Vec2 at, float height, const Paint& paint) {
    parts.push_back({.box = size,
                     .at = {at.x, height, at.y},
                     .edge = edge,
                     .colour = paint,
                     .gloss = kWallGloss,
                     .shade = kWallShade,
                     .source = source});
  };
  for (const WallLine& line : lines) {
    // Ends are x and z on the ground. A bar's direction follows the longer of the two extents.
    const Vec2 size = glm::abs(line.to - line.from), middle = (line.from + line.to) / 2.0f;
    // A bar along the wall, `longer` than the wall itself.
    const auto bar = [&](float longer, float across, float tall) {
      return size.x > size.y ? Vec3(size.x + longer, tall, across) : Vec3(across, tall, size.y + longer);
    };
    if (!line.rail) {
      // The extra length puts half a thickness beyond each end, so two walls that end at the same
      // corner fill it. A line from (0, 0) to (4, 0) with a thickness of 0.18 becomes a box 4.18
      // long.
      box(bar(thick, thick, line.height), 0.02f, middle, line.height / 2, line.colour.value_or(colour));
      box(bar(cap.x, cap.x, cap.y), 0.045f, middle, line.height, ivory);
      continue;
    }
    // Rounds to whole gaps so that posts stand at both ends with equal spacing: a length of 2
    // gives 6 gaps and 7 posts, 0.33 apart. At least one gap is needed, as the loop divides by it.
    const int gaps = std::clamp(RoundToInt((size.x + size.y) / kPostStep), 1, kMaxCopies);
    for (int i = 0; i <= gaps; i++)
      box({0.07f, line.height, 0.07f}, 0.02f, Lerp(line.from, line.to, float(i) / float(gaps)),
          line.height / 2, ivory);
    box(bar(0.1f, 0.13f, 0.08f), 0.03f, middle, line.height + 0.02f, ivory);
    box(bar(0.02f, 0.06f, 0.05f), 0.015f, middle, 0.12f, ivory);
  }
  return parts;
}

bool ModelScale::Read(const Json& json, const JsonPlace& place) {
  if (!json.is_number()) return engine::Read(value, json, place);
  value = Vec3(json.get<float>());
  return true;
}

bool CopyCount::Read(const Json& json, const JsonPlace& place) {
  Vec2 read{1, 1};
  if (!(json.is_number() ? engine::Read(read.x, json, place) : engine::Read(read, json, place))) return false;
  // Tested on the floats, since a huge count could overflow once converted to int. Zero is valid
  // and makes no copies; 200 by 100 is the most a grid of that width can have.
  if (read.x < 0 || read.y < 0 || read.x * read.y > kMaxCopies)
    return place.Expected("0 to 20000 copies", json);
  *this = {ToInt(read.x), ToInt(read.y)};
  return true;
}

bool PartNode::Read(const Json& json, const JsonPlace& place) {
  // Set before the fields are read, so the place is known even if one of them is wrong. That is
  // why `source` is missing from the list in Describe.
  source = place.ToKeep();
  return ReadRecord(TypeOf<PartNode>(), this, json, place);
}

void PartNode::Describe(Type<PartNode>& type) {
  type.Fields<&PartNode::box, &PartNode::cylinder, &PartNode::ball, &PartNode::ring, &PartNode::blade,
              &PartNode::leaves, &PartNode::capsule, &PartNode::lathe, &PartNode::prism, &PartNode::size,
              &PartNode::from, &PartNode::to, &PartNode::at, &PartNode::turn, &PartNode::edge,
              &PartNode::taper, &PartNode::colour, &PartNode::gloss, &PartNode::shade, &PartNode::glow,
              &PartNode::bone, &PartNode::picture, &PartNode::leaf, &PartNode::gap, &PartNode::wild,
              &PartNode::count, &PartNode::trimmed>();
}
DESCRIBED(PartNode);

void NodeShape::Describe(Type<NodeShape>& type) {
  type.Fields<&NodeShape::scale, &NodeShape::move, &NodeShape::turn>();
}
DESCRIBED(NodeShape);

void HedgeStroke::Describe(Type<HedgeStroke>& type) {
  type.Fields<&HedgeStroke::from, &HedgeStroke::to, &HedgeStroke::reach>();
}
DESCRIBED(HedgeStroke);

void WallLine::Describe(Type<WallLine>& type) {
  type.Fields<&WallLine::from, &WallLine::to, &WallLine::height, &WallLine::rail, &WallLine::colour>();
}
DESCRIBED(WallLine);

void Walls::Describe(Type<Walls>& type) {
  type.Fields<&Walls::thick, &Walls::cap, &Walls::colour, &Walls::lines>();
}
DESCRIBED(Walls);

bool ModelNode::Read(const Json& json, const JsonPlace& place) {
  source = place.ToKeep();
  return ReadRecord(TypeOf<ModelNode>(), this, json, place);
}

// ModelSource::Read looks up its keys in this list and skips one that has no field here, without a
// message.
void ModelNode::Describe(Type<ModelNode>& type) {
  type.Fields<&ModelNode::name, &ModelNode::at, &ModelNode::turn, &ModelNode::scale, &ModelNode::model,
              &ModelNode::parts, &ModelNode::walls, &ModelNode::plane, &ModelNode::nodes,
              &ModelNode::variants, &ModelNode::merge, &ModelNode::skinned, &ModelNode::colours,
              &ModelNode::gloss, &ModelNode::shade, &ModelNode::hide, &ModelNode::turns, &ModelNode::morphs,
              &ModelNode::seed, &ModelNode::done, &ModelNode::who, &ModelNode::wear, &ModelNode::count,
              &ModelNode::step, &ModelNode::from, &ModelNode::to, &ModelNode::apart, &ModelNode::vary,
              &ModelNode::within, &ModelNode::without, &ModelNode::chess, &ModelNode::one,
              &ModelNode::quarter>();
}
DESCRIBED(ModelNode);

}  // namespace engine
