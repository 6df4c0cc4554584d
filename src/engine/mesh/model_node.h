#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/assets/type.h"
#include "engine/mesh/palette.h"
#include "engine/scene/ordered_map.h"

// Models as they are written in their files and in the nodes of templates. content/README.md explains the
// keys.
namespace engine {

// Exactly one of the first nine members is set, and says what the part is.
struct PartNode {
  std::optional<Vec3> box, cylinder, ball, ring, blade, leaves;
  std::optional<float> capsule;
  std::string lathe, prism;

  Vec3 size{}, from{}, to{}, at{}, turn{};
  float edge = 0, taper = 0;
  Paint colour;
  std::optional<float> gloss, shade;
  float glow = 0;
  std::string bone;
  std::optional<Vec4> picture;

  float leaf = 0, gap = 1.05f, wild = 0;
  int count = 0;
  std::optional<Paint> trimmed;

  JsonPlace source;  // where it is written, to report mistakes that are only found when it is built

  bool Read(const Json& json, const JsonPlace& place);
  static void Describe(Type<PartNode>& type);
};

struct HedgeStroke {
  Vec2 from{}, to{};
  float reach = 0;

  static void Describe(Type<HedgeStroke>& type);
};

struct WallLine {
  Vec2 from{}, to{};
  float height = 1;
  bool rail = false;
  std::optional<Paint> colour;

  static void Describe(Type<WallLine>& type);
};

struct Walls {
  float thick = 0.18f;
  Vec2 cap{0.24f, 0.1f};  // width, height
  Paint colour{"cream"};
  std::vector<WallLine> lines;

  std::vector<PartNode> Parts(const JsonPlace& source) const;
  static void Describe(Type<Walls>& type);
};

// Written as one number or as three.
struct ModelScale {
  Vec3 value = kOne;

  bool Read(const Json& json, const JsonPlace& place);
};

// How a morph changes the parts of a node, around the node's origin.
struct NodeShape {
  ModelScale scale;
  Vec3 move{}, turn{};

  static void Describe(Type<NodeShape>& type);
};

// Written as one number or as [columns, rows].
struct CopyCount {
  int columns = 1, rows = 1;

  bool Read(const Json& json, const JsonPlace& place);
};

// The placement of one copy of a node.
struct CopySpot {
  Vec3 offset{};  // from the node, in the space of its parent
  float yaw = 0, size = 1, brightness = 1;
};

struct ModelNode {
  std::string name;
  Vec3 at{}, turn{};
  ModelScale scale;

  std::string model;
  std::vector<PartNode> parts;
  std::optional<Walls> walls;
  std::optional<Vec2> plane;
  std::vector<ModelNode> nodes, variants;
  bool merge = false;
  std::optional<bool> skinned;

  ColourSet colours;
  std::optional<float> gloss, shade;
  std::vector<std::string> hide;
  OrderedMap<std::string, Vec3> turns;
  std::vector<OrderedMap<std::string, NodeShape>> morphs;  // one per morph: its changes, by node name
  std::optional<uint32_t> seed;
  std::vector<HedgeStroke> done;

  std::string who;
  std::vector<std::string> wear;

  std::optional<CopyCount> count;
  Vec3 step{};
  std::optional<Vec2> from, to;
  float apart = 0, vary = 0;
  std::vector<Vec4> within, without;
  std::optional<int> chess;
  Vec2 one{0, 1};
  bool quarter = false;

  JsonPlace source;

  std::vector<CopySpot> Spots() const;  // without `count`: a single one at the node itself
  bool Read(const Json& json, const JsonPlace& place);
  static void Describe(Type<ModelNode>& type);
};

}  // namespace engine
