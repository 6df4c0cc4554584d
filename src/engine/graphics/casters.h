#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/scene/maths.h"

namespace engine {

class Mesh;

// Everything that a shadow map (the sun's or the sky's) depends on. While this stays the same, the map isn't
// drawn again.
class Casters {
 public:
  void Begin(const Mat4& view);
  void Forget() { Begin(Mat4(0)); }  // no real view is all zeros, so the map will be drawn again
  void Add(const Mesh& mesh, int subMesh, const Mat4& placement);
  void AddBone(const Mat4& placement) { bones_.push_back(placement); }
  // For wild leaves: the revision of the mask that says which of them are cut.
  void AddMask(uint32_t revision) { masks_.push_back(revision); }

  bool IsLike(const Casters& other, float boneSlack) const;

 private:
  Mat4 view_{0};
  std::vector<std::pair<uint64_t, int>> meshes_;  // their numbers and sub-meshes
  std::vector<Mat4> placements_, bones_;
  std::vector<uint32_t> masks_;
};

}  // namespace engine
