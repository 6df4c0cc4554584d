#pragma once

#include <span>

#include "engine/mesh/mesh.h"

namespace engine {

// Returns the current weight, from 0 to 1, of each shape that the mesh can take; see `morphs` in
// content/README.md.
std::span<const float> ShapeWeights(const Mesh& mesh);

// Returns the mesh with another weight for one shape. Its vertices are created when they are first read.
SharedMesh WithShape(const SharedMesh& mesh, int shape, float weight);

}  // namespace engine
