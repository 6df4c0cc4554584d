#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "engine/scene/ordered_map.h"

namespace engine {

class Texture;

// "_Color" tints every shader except Lawn and Surface. The mask is the texture "_MaskTexture", or else
// "_MainTex"; MaskFrame says where it is on the mesh.
enum class Shader {
  Solid,  // the mesh's colours, below the mask; "_EmissionColor" glows if above "_GlowFrom" (by default 1)
  SeeThrough,  // as Solid but without a mask, and with the alpha of "_Color"
  Lawn,        // the soil below a ShellGrass; "_Bare" is the colour where "_TerrainMask" has no green
  Surface,     // a floor: "_Before..." at mask alpha 0, "_After..." at 1; the keyword ERASED swaps them
  Water,       // ripples in "_Color"
  Hidden,      // draws nothing, for example on a plane that only provides a mask to paint on
  Leaves,      // as Solid, but without the leaves that have been cut; see WildLeaves
};
DESCRIBED_ENUM(Shader, Solid, SeeThrough, Lawn, Surface, Water, Hidden, Leaves)

// A .mat file: {"shader": ..., "floats": {}, "colours": {}, "textures": {}, "keywords": []}.
// Any property can be set and read back, even one that its shader doesn't use.
class Material : public Asset {
 public:
  static const std::shared_ptr<Material>& Plain();  // used by renderers without materials

  Shader shader = Shader::Solid;

  float GetFloat(std::string_view name, float fallback = 0) const;
  Color GetColour(std::string_view name, Color fallback = {}) const;
  const std::shared_ptr<Texture>& GetTexture(std::string_view name) const;  // may be null
  Vec2 GetTextureScale(std::string_view name) const;
  bool HasKeyword(std::string_view keyword) const;

  void SetFloat(std::string_view name, float value);
  void SetColour(std::string_view name, Color value);
  void SetTexture(std::string_view name, std::shared_ptr<Texture> texture);
  void SetTextureScale(std::string_view name, Vec2 scale);
  void SetKeyword(std::string_view keyword, bool isOn);

  const std::shared_ptr<Texture>& Mask() const;
  Vec2 MaskScale() const;  // how often it repeats along each side
  Vec4 Tint() const;       // linear; w is the glow

  static void Describe(Type<Material>& type);

 private:
  friend class Renderer;

  OrderedMap<std::string, float> floats_;
  OrderedMap<std::string, Color> colours_;
  OrderedMap<std::string, std::shared_ptr<Texture>> textures_;
  OrderedMap<std::string, Vec2> textureScales_;
  std::vector<std::string> keywords_;
  Ref<Component> owner_;  // the renderer that made this copy for itself
};

inline Vec3 Linear(Color color) {
  return glm::pow(glm::max(Vec3(color.r, color.g, color.b), 0.f), Vec3(2.2f));
}

}  // namespace engine
