/*
 * Answers what draw code asks of a renderer: which ones are enabled, which material and tint a
 * slot has, where a mask lies and what box the mesh fills. Material lookups go through
 * SharedMaterial, which supplies the fallbacks; OwnMaterial builds on it and stores a private copy
 * when the slot has none. Enabling and disabling keep the shared list and each renderer's index_
 * in step.
 */
#include "engine/graphics/renderer.h"

#include "engine/assets/describe.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {
PerRun<std::vector<Renderer*>> live;
}

// Dividing by the squared length makes the far end come out as 1. An edge of length 4 along x from
// a corner at x = 2 gives the row (0.25, 0, 0, -0.5), so x = 6 maps to 1. The lower limit keeps a
// zero edge from dividing by zero.
Vec4 MaskFrame::Row(Vec3 edge) const {
  const Vec3 along = edge / std::max(SquaredLength(edge), 1e-12f);
  return {along, -glm::dot(along, corner)};
}

std::pair<glm::ivec2, glm::ivec2> MaskFrame::CellsUnder(const Bounds& box, glm::ivec2 cells) const {
  // Projects the box onto one edge. With middle 0.5, reach 0.1 and 8 cells, 3.2 to 4.8 becomes the
  // range 3 to 5, so cells 3 and 4. A box beside the mask is clamped to an empty range.
  const auto range = [&](Vec4 row, int count) {
    const float middle = glm::dot(row, Vec4(box.Centre(), 1));
    const float reach = glm::dot(glm::abs(Vec3(row)), box.Extents());
    return glm::clamp(glm::ivec2(FloorToInt((middle - reach) * count), CeilToInt((middle + reach) * count)),
                      0, count);
  };
  const glm::ivec2 columns = range(RowU(), cells.x), rows = range(RowV(), cells.y);
  return {{columns[0], rows[0]}, {columns[1], rows[1]}};
}

MaskFrame MaskFrame::Squared() const {
  const float side = std::max(Length(u), Length(v));
  const Vec3 longU = Normalise(u) * side, longV = Normalise(v) * side;
  // Moving the corner by half the growth keeps the centre: if v grows from 2 to 4, the corner
  // moves back by 1 along it.
  return {corner + (u - longU + v - longV) * 0.5f, longU, longV};
}

const std::vector<Renderer*>& Renderer::All() { return *live; }

MaskFrame Renderer::GetMaskFrame() const {
  const Bounds box = mesh_ ? mesh_->LocalBounds() : Bounds{};
  const Mat4& world = Object()->WorldMatrix();
  const Vec3 size = box.Size();
  const Vec3 x = world[0] * size.x, y = world[1] * size.y, z = world[2] * size.z;
  const Vec3 corner = Object()->ToWorld(box.min);
  const float width = Length(x), height = Length(y), depth = Length(z);
  // The sizes include the object's scale. A box of 3 x 2 x 0.2 spans x and y, 0.2 x 2 x 3 spans z
  // and y, and 4 x 0.1 x 4 lies flat.
  if (SharedMaterial()->HasKeyword("UPRIGHT") || (depth < height && depth <= width))
    return {corner + z * 0.5f, x, y};
  if (width < height) return {corner + x * 0.5f, z, y};
  return {corner + y, x, z};
}

Vec4 Renderer::LinearTint(int slot) const {
  const Vec4 tint = SharedMaterial(slot)->Tint();
  // A default Color counts as no tint. The factor of 1 leaves the material's glow in w alone.
  return tint_ == Color{} ? tint : tint * Vec4(Linear(tint_), 1);
}

const std::shared_ptr<Material>& Renderer::SharedMaterial(int slot) const {
  if (materials_.empty()) return Material::Plain();
  const std::shared_ptr<Material>& material = materials_[std::clamp(slot, 0, MaterialCount() - 1)];
  return material ? material : Material::Plain();
}

const std::shared_ptr<Material>& Renderer::OwnMaterial(int slot) {
  slot = std::clamp(slot, 0, MaterialCount() - 1);
  // The owner tells a private copy from a shared material, so a material owned by another renderer
  // is copied too.
  if (SharedMaterial(slot)->owner_ != this) {
    auto own = std::make_shared<Material>(*SharedMaterial(slot));
    own->address.clear();
    own->owner_ = this;
    SetMaterial(std::move(own), slot);
  }
  return materials_[slot];
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, int slot) {
  if (slot < 0) return;
  // Slots skipped by the resize hold null, which SharedMaterial reads as the plain material.
  if (slot >= std::ssize(materials_)) materials_.resize(slot + 1);
  materials_[slot] = std::move(material);
}

std::vector<std::shared_ptr<Material>> Renderer::SharedMaterials() const {
  std::vector<std::shared_ptr<Material>> materials;
  for (int slot = 0; slot < MaterialCount(); slot++) materials.push_back(SharedMaterial(slot));
  return materials;
}

std::vector<std::shared_ptr<Material>> Renderer::OwnMaterials() {
  for (int slot = 0; slot < MaterialCount(); slot++) OwnMaterial(slot);  // copies shared materials
  return materials_;
}

void Renderer::OnEnable() {
  index_ = live->size();
  live->push_back(this);
}

void Renderer::OnDisable() {
  // The last renderer takes over this one's place, so its index must change with it. The list is
  // reordered, which matters to code that disables renderers while walking through All().
  live->back()->index_ = index_;
  (*live)[index_] = live->back();
  live->pop_back();
}

void Renderer::Describe(Type<Renderer>& type) {
  type.Fields<&Renderer::mesh_, &Renderer::materials_, &Renderer::tint_, &Renderer::castsShadow>();
}
DESCRIBED(Renderer);

Bounds MeshRenderer::WorldBounds() const {
  return (GetMesh() ? GetMesh()->LocalBounds() : Bounds{}).Transformed(Object()->WorldMatrix());
}
DESCRIBED(MeshRenderer);

const Mat4& SkinnedMeshRenderer::BoneMatrix(size_t bone) const {
  const SceneObject* node = bone < bones_.size() ? bones_[bone].Get() : nullptr;
  return (node ? node : Object())->WorldMatrix();
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  std::optional<Bounds> all;
  for (size_t bone = 0; GetMesh() && bone < GetMesh()->Bones().size(); bone++) {
    const Mat4& matrix = BoneMatrix(bone);
    const float scale = std::max({Length(Vec3(matrix[0])), Length(Vec3(matrix[1])), Length(Vec3(matrix[2]))});
    // A cube around the bone's origin holds for every rotation. A reach of 0.3 at scale 2 gives a
    // side of 1.2.
    const Bounds box = Bounds::Around(matrix[3], Vec3(2 * GetMesh()->Bones()[bone].reach * scale));
    if (!all) all = box;
    all->Include(box);
  }
  return all ? *all : (GetMesh() ? GetMesh()->LocalBounds() : Bounds{}).Transformed(Object()->WorldMatrix());
}

void SkinnedMeshRenderer::Describe(Type<SkinnedMeshRenderer>& type) {
  type.Extends<Renderer>();
  type.Fields<&SkinnedMeshRenderer::bones_>();
}
DESCRIBED(SkinnedMeshRenderer);

}  // namespace engine
