#pragma once

#include <span>
#include <string>

#include "engine/mesh/mesh.h"

namespace engine {

// One sub-mesh of a part model, and the sub-mesh of the body that it becomes part of.
struct BodyPiece {
  SharedMesh mesh;
  int subMesh = 0;
  int group = 0;             // index of its sub-mesh in the body; pieces with equal materials share one
  Vec3 tint = kOne;          // multiplies its colours, which are sRGB
  Vec4 picture{0, 0, 1, 1};  // corner and size of its picture within that of the body
};

// Makes a body from pieces of skinned meshes. `skeleton` lists the available bones; the result has those that
// the pieces use, each once. Triangles on other bones are left out. Equal arguments return the same mesh.
SharedMesh CombineBody(std::span<const BodyPiece> pieces, std::span<const std::string> skeleton);

}  // namespace engine
