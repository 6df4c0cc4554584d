#pragma once

#include <span>
#include <string>

#include "engine/mesh/mesh.h"

namespace engine {

// One sub-mesh of a part model, and the sub-mesh of the body that it becomes part of.
struct BodyPiece {
  SharedMesh mesh;
  int subMesh = 0;
  int group = 0;             // pieces of equal material get the same one, counted from 0
  Vec3 tint = kOne;          // multiplies its colours, as the palette writes them
  Vec4 picture{0, 0, 1, 1};  // corner and size of its picture in that of the body
};

// A body from pieces of skinned meshes. `skeleton` lists the bones there are; the result names those that
// the pieces use, each once. What hangs on a bone without namesake is left out. Equal arguments give the
// same mesh.
SharedMesh CombineBody(std::span<const BodyPiece> pieces, std::span<const std::string> skeleton);

}  // namespace engine
