#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/mesh/mesh.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Where a mask is in the world. It spans the two longer sides of a mesh's box, on top of a flat mesh and
// through the middle of an upright one. With the keyword UPRIGHT it always spans x and y.
struct MaskFrame {
  Vec3 corner{};
  Vec3 u = kRight, v = kForward;  // its edges, at full length

  // dot(row, point) runs from 0 to 1 along an edge.
  Vec4 RowU() const { return Row(u); }
  Vec4 RowV() const { return Row(v); }
  // Divides the mask into a grid of `cells` and returns those that `box` may touch: the first, and one past
  // the last.
  std::pair<glm::ivec2, glm::ivec2> CellsUnder(const Bounds& box, glm::ivec2 cells) const;
  MaskFrame Squared() const;  // a square with the same centre: both edges are as long as the longer one

 private:
  Vec4 Row(Vec3 edge) const;
};

// Shows a mesh. SetEnabled(false) hides only the mesh, not its object. Renderers with the same mesh are drawn
// in one call, even in different tints, unless they have bones or a mask.
class Renderer : public Component {
 public:
  static const std::vector<Renderer*>& All();  // the enabled ones, in no particular order

  bool castsShadow = true;

  const SharedMesh& GetMesh() const { return mesh_; }
  void SetMesh(SharedMesh mesh) { mesh_ = std::move(mesh); }
  bool IsMerged() const { return isMerged_; }  // a Scenery draws it

  // Always up to date, even right after the object was moved. Works on inactive objects and in templates too.
  // Without a mesh it is a point.
  virtual Bounds WorldBounds() const = 0;
  MaskFrame GetMaskFrame() const;

  Color Tint() const { return tint_; }  // multiplies the mesh's colours
  void SetTint(Color tint) { tint_ = tint; }
  Vec4 LinearTint(int slot = 0) const;  // includes the tint of the material; w is the glow

  // Each sub-mesh has a slot. Slots without a material of their own use the last one. Never null: a missing
  // material reads as Material::Plain().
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
  // In the order of the mesh's bones. Vertices of a missing bone follow the renderer's own object.
  const std::vector<Ref<SceneObject>>& Bones() const { return bones_; }
  void SetBones(std::vector<Ref<SceneObject>> bones) { bones_ = std::move(bones); }
  const Mat4& BoneMatrix(size_t bone) const;

  Bounds WorldBounds() const override;  // around the bones in their current pose

  static void Describe(Type<SkinnedMeshRenderer>& type);

 private:
  std::vector<Ref<SceneObject>> bones_;
};

}  // namespace engine
