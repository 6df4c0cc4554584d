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
  virtual void SetMesh(SharedMesh mesh);

  // Follows a placement written in the same call; works on inactive objects and in templates too.
  // Without a mesh it is a point.
  virtual Bounds WorldBounds() const = 0;
  MaskFrame GetMaskFrame() const;

  Color Tint() const { return tint_; }  // multiplies the mesh's colours
  void SetTint(Color tint) { tint_ = tint; }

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
  void OnCopied(const Component& original) override;
  static void Describe(Type<Renderer>& type);

 private:
  SharedMesh mesh_;
  std::vector<std::shared_ptr<Material>> materials_;
  Color tint_;
  size_t index_ = 0;  // in All()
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
