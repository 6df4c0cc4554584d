/*
 * Builds skinned bodies from the sub-meshes of part models. Split turns a renderer into pieces;
 * the combine functions then give each piece a group number, and Dress puts the finished mesh on
 * an object. A group number is an index into the material list handed to Dress, so the two must be
 * changed together.
 */
#include "characters/u_combine_skinned_mgr.h"

#include "engine/graphics/atlas.h"
#include "engine/graphics/texture.h"
#include "engine/mesh/combine.h"

namespace Vela::Skin {
namespace {
using engine::BodyPiece;
using engine::Material;
using engine::SkinnedMeshRenderer;
using Materials = std::vector<std::shared_ptr<Material>>;

// "body/skin_01.mat" gives "skin_01". Without a slash, rfind returns npos and adding 1 wraps to 0,
// so the whole address is used; without a dot, nothing is cut off the end.
std::string_view NameOf(const Material& material) {
  const std::string_view file = std::string_view(material.address).substr(material.address.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

Vec3 AsFactor(Color tint) { return {tint.r, tint.g, tint.b}; }

// Materials without a name match only if they are the same object; otherwise all of them would
// fall into one group. The folder doesn't count.
bool HaveSameName(const Material& a, const Material& b) {
  return &a == &b || (!NameOf(a).empty() && NameOf(a) == NameOf(b));
}

void Dress(SceneObject* object, const SceneObject* skeleton, std::span<const BodyPiece> pieces,
           Materials materials) {
  // Bone names that the skeleton also has, once each, in order of first appearance.
  std::vector<std::string> found;
  for (const BodyPiece& piece : pieces)
    for (const engine::MeshBone& bone : piece.mesh->Bones())
      if (std::ranges::count(found, bone.name) == 0 && skeleton->FindInChildren(bone.name))
        found.push_back(bone.name);
  const engine::SharedMesh body = engine::CombineBody(pieces, found);

  std::vector<Ref<SceneObject>> bones;
  // Read from the finished mesh rather than from `found`, so that the nodes follow the order of
  // the mesh's own bones.
  for (const engine::MeshBone& bone : body->Bones()) bones.push_back(skeleton->FindInChildren(bone.name));
  DestroyNow(object->Get<SkinnedMeshRenderer>());
  SkinnedMeshRenderer* renderer = object->Add<SkinnedMeshRenderer>();
  renderer->SetMesh(body);
  renderer->SetBones(std::move(bones));
  renderer->SetMaterials(std::move(materials));
}
// Replaces the materials of all pieces with a single one.
std::shared_ptr<Material> MergeMaterials(const Materials& materials, std::span<BodyPiece> pieces) {
  // Expects materials[i] to belong to pieces[i], as CombineObject arranges.
  std::vector<std::shared_ptr<engine::Texture>> pictures;
  for (const auto& material : materials)
    pictures.push_back(material->GetTexture(UCombineSkinnedMgr::COMBINE_DIFFUSE_TEXTURE));
  const engine::Atlas atlas(pictures, UCombineSkinnedMgr::COMBINE_TEXTURE_MAX);
  for (size_t i = 0; i < pieces.size(); i++) {
    // Only one material is left, so every piece must point to index 0.
    pieces[i].group = 0;
    // The merged material gets only a texture, so the colour has to move into the piece: a tint of
    // 0.5 and a colour of 0.8 give 0.4.
    pieces[i].tint *= AsFactor(materials[i]->GetColour("_Color"));
    pieces[i].picture = atlas.places[i];
  }
  auto merged = std::make_shared<Material>();
  merged->SetTexture(UCombineSkinnedMgr::COMBINE_DIFFUSE_TEXTURE, atlas.texture);
  return merged;
}
}  // namespace

std::vector<SkinPiece> UCombineSkinnedMgr::Split(const SkinnedMeshRenderer& part, std::string_view skinWord,
                                                 const std::shared_ptr<Material>& skin) {
  std::vector<SkinPiece> pieces;
  for (int i = 0; part.GetMesh() && i < part.GetMesh()->SubMeshCount(); i++) {
    const std::shared_ptr<Material>& own = part.SharedMaterial(i);
    // Looks in the file name only, and upper and lower case differ.
    const bool isSkin = skin && NameOf(*own).find(skinWord) != std::string_view::npos;
    pieces.push_back({part.GetMesh(), i, isSkin ? skin : own, part.Tint()});
  }
  return pieces;
}

void UCombineSkinnedMgr::CombineObject2(SceneObject* skeleton, std::span<const SkinPiece> pieces) {
  Materials materials;
  std::vector<BodyPiece> grouped;
  for (const SkinPiece& piece : pieces) {
    if (!piece.mesh || !piece.material) continue;
    auto group =
        std::ranges::find_if(materials, [&](const auto& one) { return HaveSameName(*one, *piece.material); });
    // insert returns the new element's position, which stays valid for the index below even if the
    // vector has moved. Names A, B, A give groups 0, 1, 0, and the first A is the material that is
    // drawn.
    if (group == materials.end()) group = materials.insert(group, piece.material);
    grouped.push_back({piece.mesh, piece.subMesh, int(group - materials.begin()), AsFactor(piece.tint)});
  }
  Dress(skeleton, skeleton, grouped, std::move(materials));
}

void UCombineSkinnedMgr::CombineObject(SceneObject* skeleton, std::span<SkinnedMeshRenderer* const> parts,
                                       bool combine) {
  Materials materials;
  std::vector<BodyPiece> pieces;
  for (const SkinnedMeshRenderer* part : parts) {
    if (!part) continue;
    for (const SkinPiece& piece : Split(*part)) {
      // The size before the push is the index that this piece's material is about to get.
      pieces.push_back({piece.mesh, piece.subMesh, int(materials.size()), AsFactor(piece.tint)});
      materials.push_back(piece.material);
    }
  }
  if (combine) materials = {MergeMaterials(materials, pieces)};
  Dress(skeleton, skeleton, pieces, std::move(materials));
}

void UCombineSkinnedMgr::ShowPiece(SceneObject* object, const SceneObject* skeleton, const SkinPiece& piece) {
  const BodyPiece alone[] = {{piece.mesh, piece.subMesh, 0, AsFactor(piece.tint)}};
  Dress(object, skeleton, alone, {piece.material});
}

}  // namespace Vela::Skin
