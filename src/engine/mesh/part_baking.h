#pragma once

#include "engine/mesh/recipe.h"

namespace engine {

// Appends the part's vertices and triangles.
void BakePart(const ModelPart& part, Detail detail, MeshData& to);

// How far the leaves of a crown or hedge reach beyond its `half`.
float LeafOverhang(const ModelPart& part);

}  // namespace engine
