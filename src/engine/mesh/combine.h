#pragma once

#include <span>
#include <string>

#include "engine/mesh/mesh.h"

namespace engine {

// A piece of a body, such as its hair or shirt: one sub-mesh of a model.
struct BodyPiece {
  SharedMesh mesh;
  int subMesh = 0;
  int group = 0;             // index of its sub-mesh in the body; pieces with equal materials share one
  Vec3 tint = kOne;          // multiplies its colours, which are sRGB
  Vec4 picture{0, 0, 1, 1};  // the part of the body's picture that this piece uses: corner, then size
};

// Makes a body from pieces of skinned meshes. The result has those bones from `skeleton` that the pieces use,
// each once. Triangles that follow any other bone are left out. Equal arguments return the same mesh.
SharedMesh CombineBody(std::span<const BodyPiece> pieces, std::span<const std::string> skeleton);

}  // namespace engine
