#pragma once

#include "engine/graphics/renderer.h"
#include "framework/engine_names.h"

namespace Vela::Skin {

// One sub-mesh of a part model, with the material to draw it with.
struct SkinPiece {
  engine::SharedMesh mesh;
  int subMesh = 0;
  std::shared_ptr<engine::Material> material;
  Color tint;  // of the part's renderer
};

// CombineObject and CombineObject2 replace the skeleton's skinned renderer with a new one. Each bone of the
// parts is bound to the first node below the skeleton with the bone's name. The part models don't change.
class UCombineSkinnedMgr {
 public:
  static constexpr int COMBINE_TEXTURE_MAX = 512;
  static constexpr char COMBINE_DIFFUSE_TEXTURE[] = "_MainTex";

  // Returns a piece for each sub-mesh. `skin` replaces the materials whose names contain `skinWord`.
  static std::vector<SkinPiece> Split(const engine::SkinnedMeshRenderer& part, std::string_view skinWord = {},
                                      const std::shared_ptr<engine::Material>& skin = nullptr);

  // Merges the pieces into one mesh, with a sub-mesh for each material name, in order of first appearance.
  static void CombineObject2(SceneObject* skeleton, std::span<const SkinPiece> pieces);

  // Without `combine`, every sub-mesh keeps its material. With `combine`, all are merged into one sub-mesh:
  // the materials' colours go into its vertices, and their textures into one atlas.
  static void CombineObject(SceneObject* skeleton, std::span<engine::SkinnedMeshRenderer* const> parts,
                            bool combine);

  // Shows the piece by itself on `object`, following the skeleton.
  static void ShowPiece(SceneObject* object, const SceneObject* skeleton, const SkinPiece& piece);
};

}  // namespace Vela::Skin
