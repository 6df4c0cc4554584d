#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/mesh/mesh.h"
#include "engine/mesh/model_node.h"

namespace engine {

// Describes an object that shows a model, and all its children.
struct BuiltNode {
  std::string name;
  Vec3 position{};
  Quat rotation = kNoRotation;
  Vec3 scale = kOne;
  float brightness = 1;
  SharedMesh mesh{};  // may be null
  int bone = -1;      // index of its bone in the nearest skinned mesh, on this node or above; -1 if none
  std::vector<BuiltNode> children{};
};

// Builds a node with everything below it. The caller applies the node's own `at`, `turn` and `scale`; the
// result's `scale` is only the size of the person it shows, or 1. `outerColours` are the colours of the
// surrounding nodes, the outermost first. Invalid parts are left out, and the error names their file.
BuiltNode BuildNodes(const ModelNode& node, std::span<const ColourSet* const> outerColours);

// Returns one empty node for each copy of `node`, placed in the node's space.
std::vector<BuiltNode> PlaceCopies(const ModelNode& node);

}  // namespace engine
