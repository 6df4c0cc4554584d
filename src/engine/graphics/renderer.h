#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/mesh/mesh.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Where a mask lies in the world: across the two longer sides of a mesh's box, on top of one that lies and
// through the middle of one that stands. The keyword UPRIGHT makes it x and y whatever the mesh.
struct MaskFrame {
  Vec3 corner{};
  Vec3 u = kRight, v = kForward;  // its whole edges

  // dot(row, point) runs from 0 to 1 along an edge.
  Vec4 RowU() const { return Row(u); }
  Vec4 RowV() const { return Row(v); }
  // The cells of a grid over it that a box may touch: the first, and one past the last.
  std::pair<glm::ivec2, glm::ivec2> CellsUnder(const Bounds& box, glm::ivec2 cells) const;
  MaskFrame Squared() const;  // the shorter edge made as long as the other, around the middle

 private:
  Vec4 Row(Vec3 edge) const;
};

// Shows a mesh. SetEnabled hides it apart from its object. Renderers with the same mesh are drawn in one
// call, whatever their tint and glow, also when each has a material of its own.
class Renderer : public Component {
 public:
  static const std::vector<Renderer*>& All();  // those that are on, in no order

  bool castsShadow = true;

  const SharedMesh& GetMesh() const { return mesh_; }
  void SetMesh(SharedMesh mesh) { mesh_ = std::move(mesh); }
  bool IsMerged() const { return isMerged_; }  // a Scenery draws it

  // Follows a placement written in the same call; works on inactive objects and in templates too.
  // Without a mesh it is a point.
  virtual Bounds WorldBounds() const = 0;
  MaskFrame GetMaskFrame() const;

  Color Tint() const { return tint_; }  // multiplies the mesh's colours
  void SetTint(Color tint) { tint_ = tint; }
  Vec4 LinearTint(int slot = 0) const;  // with that of the material; w is the glow

  // One for each sub-mesh; the last serves all that follow. Never none: a missing one reads as the plain one.
  const std::shared_ptr<Material>& SharedMaterial(int slot = 0) const;
  const std::shared_ptr<Material>& OwnMaterial(int slot = 0);  // copied at the first call
  void SetMaterial(std::shared_ptr<Material> material, int slot = 0);
  std::vector<std::shared_ptr<Material>> SharedMaterials() const;
  std::vector<std::shared_ptr<Material>> OwnMaterials();
  void SetMaterials(std::vector<std::shared_ptr<Material>> materials) { materials_ = std::move(materials); }
  int MaterialCount() const { return std::max<int>(materials_.size(), 1); }

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<Renderer>& type);

 private:
  friend class Scenery;

  SharedMesh mesh_;
  std::vector<std::shared_ptr<Material>> materials_;
  Color tint_;
  size_t index_ = 0;  // in All()
  bool isMerged_ = false;
};

class MeshRenderer : public Renderer {
 public:
  Bounds WorldBounds() const override;
};

// Each vertex follows one node of a skeleton.
class SkinnedMeshRenderer : public Renderer {
 public:
  // In the order of the mesh's bones. What hangs on a missing one stays at the renderer's own object.
  const std::vector<Ref<SceneObject>>& Bones() const { return bones_; }
  void SetBones(std::vector<Ref<SceneObject>> bones) { bones_ = std::move(bones); }
  const Mat4& BoneMatrix(size_t bone) const;

  Bounds WorldBounds() const override;  // around the bones as they stand, so nothing vanishes in any pose

  static void Describe(Type<SkinnedMeshRenderer>& type);

 private:
  std::vector<Ref<SceneObject>> bones_;
};

}  // namespace engine
