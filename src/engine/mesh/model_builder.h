#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/mesh/mesh.h"
#include "engine/mesh/model_node.h"

namespace engine {

// What an object and those below it must be to show a model.
struct BuiltNode {
  std::string name;
  Vec3 position{};
  Quat rotation = kNoRotation;
  Vec3 scale = kOne;
  float brightness = 1;
  SharedMesh mesh{};  // may be none
  int bone = -1;      // which bone it is of the nearest skinned mesh at or above it
  std::vector<BuiltNode> children{};
};

// The node's own `at`, `turn` and `scale` are left to the caller: the result's scale is only that of the
// person it shows. `outerColours` are those of the nodes around it, the outermost first.
// Mistakes are reported at `place`, and the model goes on without that piece.
BuiltNode BuildNodes(const ModelNode& node, std::span<const ColourSet* const> outerColours,
                     const JsonPlace& place);

// One empty node for each copy of `node`, placed in its space.
std::vector<BuiltNode> PlaceCopies(const ModelNode& node);

}  // namespace engine
