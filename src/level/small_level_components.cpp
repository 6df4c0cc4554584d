/*
 * Holds three independent helpers: a count of colliders in a trigger, objects that ride on the
 * bones of a bending surface, and smoothed normals for outlines. For the second, BendBoneSurface
 * lists its bones on waking, and MoveWithBone then picks the nearest as its parent.
 */
#include "level/small_level_components.h"

#include <map>

#include "engine/assets/describe.h"
#include "engine/mesh/mesh.h"

DESCRIBED(Src_AreaChecker);

void Src_AreaChecker::SetColliding(int inside) {
  enterIndex_ = inside;
  colliding = inside > 1;
}

void BendBoneSurface::Describe(Type<BendBoneSurface>& type) {
  type.Fields<&BendBoneSurface::Transfrom_BoneRoot>();
}
DESCRIBED(BendBoneSurface);

void BendBoneSurface::OnWake() {
  if (Transfrom_BoneRoot) AddBonesBelow(Transfrom_BoneRoot);
}

void BendBoneSurface::AddBonesBelow(const SceneObject* parent) {
  for (SceneObject* bone : parent->Children()) {
    List_AllBone.push_back(bone);
    AddBonesBelow(bone);
  }
}

// A bone that no longer exists counts as infinitely far, so it wins only if none is left, and the
// result is then null.
SceneObject* BendBoneSurface::GetNearesBone(Vec3 point) const {
  const auto distance = [&](const SceneObject* bone) {
    return bone ? Distance(bone->Position(), point) : INFINITY;
  };
  const auto nearest = std::ranges::min_element(List_AllBone, {}, distance);
  return nearest == List_AllBone.end() ? nullptr : nearest->Get();
}

void MoveWithBone::Describe(Type<MoveWithBone>& type) { type.Fields<&MoveWithBone::BendBoneSurface>(); }
DESCRIBED(MoveWithBone);

void MoveWithBone::Stick() {
  _stickBone = BendBoneSurface->GetNearesBone(Object()->Position());
  Object()->SetParent(_stickBone);
}

// Without a bone, the object keeps whatever parent it has.
void MoveWithBone::UnStick() {
  if (!_stickBone) return;
  Object()->SetParent(nullptr);
  _stickBone = nullptr;
}

void RecalculateSmoothNormals::SaveSmoothNormalsByMesh(const engine::MeshData& mesh,
                                                       std::vector<engine::Vec4>& tangents) {
  const auto placeOf = [](const engine::Vertex& vertex) {
    return std::array{vertex.position.x, vertex.position.y, vertex.position.z};
  };
  // Keyed by exact position, so only vertices with equal coordinates share a direction. Normals
  // (1, 0, 0) and (0, 1, 0) at one place give about (0.71, 0.71, 0).
  std::map<std::array<float, 3>, Vec3> directions;
  for (const engine::Vertex& vertex : mesh.vertices) {
    const auto [entry, isNew] = directions.try_emplace(placeOf(vertex), vertex.Normal());
    if (!isNew) entry->second = Normalise(entry->second + vertex.Normal());
  }
  // Must be read before assign changes the size: with 3 tangents and 5 vertices, only the first 3
  // get a direction.
  const size_t withTangent = std::min(tangents.size(), mesh.vertices.size());
  tangents.assign(mesh.vertices.size(), engine::Vec4(0));
  for (size_t i = 0; i < withTangent; ++i) tangents[i] = {directions[placeOf(mesh.vertices[i])], 0};
}
