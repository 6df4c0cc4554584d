#pragma once

#include <utility>
#include <vector>

#include "engine/scene/maths.h"

namespace engine {

class Mesh;

// All that one of the light's maps depends on. While that stays alike, the map is not drawn again.
class Casters {
 public:
  void Begin(const Mat4& view);
  void Forget() { Begin(Mat4(0)); }  // no view is like this one, so the map will be drawn again
  void Add(const Mesh* mesh, int subMesh, const Mat4& placement);
  void AddBone(const Mat4& placement) { bones_.push_back(placement); }
  void AddMask(uint32_t revision) { masks_.push_back(revision); }  // of leaves that are being cut

  bool IsLike(const Casters& other, float boneSlack) const;

 private:
  Mat4 view_{0};
  std::vector<std::pair<const Mesh*, int>> meshes_;  // only compared
  std::vector<Mat4> placements_, bones_;
  std::vector<uint32_t> masks_;
};

}  // namespace engine
