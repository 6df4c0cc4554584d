/*
 * Keeps the properties of a material by name, in one map per kind of value, and derives from them
 * what drawing needs. Setters replace or add an entry, while getters add nothing and answer an
 * unknown name with a fallback. Mask and MaskScale choose between two textures by the same rule,
 * and Tint combines colour and glow.
 */
#include "engine/graphics/material.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/scene/per_run.h"

namespace engine {
namespace {

// The glow approaches this limit as emission rises, so that the shape of a thing stays visible during a
// bright flash.
constexpr float kMaxGlow = 0.6f;
// The excess at which the glow is half its limit.
constexpr float kHalfGlowEmission = 1.5f;

PerRun<std::shared_ptr<Material>> plain;

template <class V>
void SetProperty(OrderedMap<std::string, V>& properties, std::string_view name, V value) {
  // Searching with the view first means that a string is only built for a new name.
  if (V* known = properties.Find(name)) {
    *known = std::move(value);
  } else {
    properties[std::string(name)] = std::move(value);
  }
}

}  // namespace

const std::shared_ptr<Material>& Material::Plain() {
  // All users share this one material, so a change to it shows on each of them.
  if (!*plain) plain = std::make_shared<Material>();
  return *plain;
}

float Material::GetFloat(std::string_view name, float fallback) const { return floats_.Get(name, fallback); }

Color Material::GetColour(std::string_view name, Color fallback) const {
  return colours_.Get(name, fallback);
}

const std::shared_ptr<Texture>& Material::GetTexture(std::string_view name) const {
  // Gives the returned reference something lasting to refer to when the name is unknown.
  static const std::shared_ptr<Texture> none;
  const std::shared_ptr<Texture>* texture = textures_.Find(name);
  return texture ? *texture : none;
}

Vec2 Material::GetTextureScale(std::string_view name) const { return textureScales_.Get(name, Vec2(1)); }

bool Material::HasKeyword(std::string_view keyword) const {
  return std::ranges::find(keywords_, keyword) != keywords_.end();
}

void Material::SetFloat(std::string_view name, float value) { SetProperty(floats_, name, value); }

void Material::SetColour(std::string_view name, Color value) { SetProperty(colours_, name, value); }

void Material::SetTexture(std::string_view name, std::shared_ptr<Texture> texture) {
  SetProperty(textures_, name, std::move(texture));
}

void Material::SetTextureScale(std::string_view name, Vec2 scale) {
  SetProperty(textureScales_, name, scale);
}

void Material::SetKeyword(std::string_view keyword, bool isOn) {
  // Removing it first keeps a keyword in the list once at most, even if it is switched on twice.
  std::erase(keywords_, keyword);
  if (isOn) keywords_.emplace_back(keyword);
}

const std::shared_ptr<Texture>& Material::Mask() const {
  const std::shared_ptr<Texture>& mask = GetTexture("_MaskTexture");
  // A "_MaskTexture" that is set but null counts as absent.
  return mask ? mask : GetTexture("_MainTex");
}

Vec2 Material::MaskScale() const {
  return GetTextureScale(GetTexture("_MaskTexture") ? "_MaskTexture" : "_MainTex");
}

Vec4 Material::Tint() const {
  if (colours_.empty()) return {1, 1, 1, 0};
  const Color emission = GetColour("_EmissionColor", {0, 0, 0, 0});
  // Only emission above the threshold glows. With a threshold of 1, a strongest channel of 2.5
  // gives an excess of 1.5 and a glow of 0.3, while 10 gives about 0.51.
  const float excess =
      std::max(std::max({emission.r, emission.g, emission.b}) - GetFloat("_GlowFrom", 1), 0.f);
  return {Linear(GetColour("_Color")), kMaxGlow * excess / (excess + kHalfGlowEmission)};
}

void Material::Describe(Type<Material>& type) {
  type.Fields<&Material::shader, &Material::floats_>();
  type.Field("colours", &Material::colours_);
  type.Fields<&Material::textures_, &Material::textureScales_, &Material::keywords_>();
}
DESCRIBED(Material);

}  // namespace engine
