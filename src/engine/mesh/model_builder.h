#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/mesh/mesh.h"
#include "engine/mesh/model_node.h"

namespace engine {

// Describes an object, with everything below it, that shows a model.
struct BuiltNode {
  std::string name;
  Vec3 position{};
  Quat rotation = kNoRotation;
  Vec3 scale = kOne;
  float brightness = 1;
  SharedMesh mesh{};  // may be null
  int bone = -1;      // its bone in the nearest skinned mesh, at or above it; or -1
  std::vector<BuiltNode> children{};
};

// The caller applies the node's own `at`, `turn` and `scale`: the result's scale is only that of the person
// it shows. `outerColours` are those of the nodes around it, the outermost first. Mistakes are reported at
// `place`, and the model continues without that piece.
BuiltNode BuildNodes(const ModelNode& node, std::span<const ColourSet* const> outerColours,
                     const JsonPlace& place);

// Returns one empty node for each copy of `node`, placed in its space.
std::vector<BuiltNode> PlaceCopies(const ModelNode& node);

}  // namespace engine
