/*
 * Records what goes into a shadow map, so that two recordings can be compared. Order counts: the
 * same meshes added in another order are unlike.
 */
#include "engine/graphics/casters.h"

#include <algorithm>

#include "engine/mesh/mesh.h"

namespace engine {

void Casters::Begin(const Mat4& view) {
  view_ = view;
  meshes_.clear();
  placements_.clear();
  bones_.clear();
  masks_.clear();
}

void Casters::Add(const Mesh& mesh, int subMesh, const Mat4& placement) {
  meshes_.emplace_back(mesh.Number(), subMesh);
  placements_.push_back(placement);
}

// Bones may differ by up to boneSlack in each matrix column, so tiny movements pass as equal.
// Everything else must match exactly.
bool Casters::IsLike(const Casters& other, float boneSlack) const {
  const auto isNear = [boneSlack](const Mat4& a, const Mat4& b) {
    for (int column = 0; column < 4; column++) {
      if (glm::distance(a[column], b[column]) > boneSlack) return false;
    }
    return true;
  };
  return view_ == other.view_ && meshes_ == other.meshes_ && placements_ == other.placements_ &&
         masks_ == other.masks_ && std::ranges::equal(bones_, other.bones_, isNear);
}

}  // namespace engine
