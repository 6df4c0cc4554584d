/*
 * Draws the sun's shadow map and the sky's height map for one view, and skips a map while its
 * casters match those it was last drawn with. Draw asks TakeNews about each light and, on a
 * difference, fills the map from kept scenery or by drawing the scenery again, then adds what
 * moves. Beginning `drawn` with a zero matrix marks a map as outdated. Bind hands over the
 * results, so it belongs after Draw.
 */
#include "engine/graphics/light_maps.h"

#include "engine/graphics/graphics.h"
#include "engine/graphics/solids.h"

namespace engine {
namespace {

// A texel of the sky map is wider than this and blurred, so who only breathes has not moved.
constexpr float kSkyBoneSlack = 0.05f;

PerRun<int> forgettings;

}  // namespace

LightMaps::LightMaps(Keeping keeping) {
  if (keeping == Keeping::Nothing) return;
  for (Light* light : {&sun_, &sky_}) light->kept.emplace(light->sight);
}

// Only raises a counter. Each LightMaps compares it with its own copy in its next Draw, so no list
// of instances is needed.
void LightMaps::ForgetAll() { ++*forgettings; }

void LightMaps::Forget() {
  for (Light* light : {&sun_, &sky_}) {
    light->drawn.Begin(Mat4(0));
    if (light->kept) light->kept->Forget();
  }
}

void LightMaps::Spoil(std::span<const Bounds> sceneryChanges) {
  for (const Bounds& box : sceneryChanges) {
    for (Light* light : {&sun_, &sky_}) {
      light->drawn.Begin(Mat4(0));
      if (light->kept) light->kept->Spoil(box);
    }
  }
}

void LightMaps::Draw(Solids& solids, const LightFit& fit, LayerMask layers) {
  if (std::exchange(forgettings_, *forgettings) != *forgettings) Forget();
  if (std::exchange(layers_, layers) != layers) Forget();
  if (shadow_->texture.Size().x != fit.shadowSize) {
    shadow_.emplace(fit.shadowSize);
    // The new texture has no contents yet, so the map must be drawn even if no caster has changed.
    sun_.drawn.Begin(Mat4(0));
  }
  if (TakeNews(sun_, solids, fit.shadowView, 0)) {
    DrawShadows(solids, fit);
    // A scene's first frame would draw all scenery three times. Nobody misses the sky's soft shade in it.
    if (sun_.kept && solids.HasScenery() && sun_.kept->WasJustBegun() && !Graphics::IsStill())
      return ClearSky();
  }
  if (!hasSky) return ClearSky();
  if (TakeNews(sky_, solids, fit.skyView, kSkyBoneSlack)) DrawSky(solids, fit);
}

void LightMaps::Bind() const {
  shadow_->texture.Bind(gpu::kShadowUnit);
  heights_.Bind(gpu::kSkyUnit);
}

// On true, `drawn` already holds the new casters, so the caller must draw the map now or mark it
// as outdated.
bool LightMaps::TakeNews(Light& light, const Solids& solids, const Mat4& view, float boneSlack) {
  casters_.Begin(view);
  solids.List(light.sight, casters_);
  if (casters_.IsLike(light.drawn, boneSlack)) return false;
  light.drawn = casters_;
  return true;
}

void LightMaps::BeginWithScenery(Light& light, Solids& solids, const Mat4& view, const gpu::Target& map) {
  const bool isKept = light.kept && solids.HasScenery() && light.kept->Cover(view, map.Size().x, solids);
  map.Bind();
  gpu::Clear({0, 0, 0, 1});
  if (isKept) return light.kept->CopyToBound(view);
  solids.DrawSceneryIn(light.sight, view, light.sight == kBySun ? ProgramName::Depth : ProgramName::Height);
}

void LightMaps::DrawShadows(Solids& solids, const LightFit& fit) {
  gpu::SetDepthSlope(Look::Current().shadowSlope);
  BeginWithScenery(sun_, solids, fit.shadowView, shadow_->target);
  solids.DrawShadows(fit.shadowView);
  gpu::SetDepthSlope({0, 0});
}

void LightMaps::DrawSky(Solids& solids, const LightFit& fit) {
  BeginWithScenery(sky_, solids, fit.skyView, heightsTarget_);
  solids.DrawHeights(fit.skyView);
  gpu::SetDepth(gpu::Depth::Off);
  gpu::SetCull(gpu::Cull::Off);
  // A texture can't be read while it is drawn into, so the blur goes sideways into `between_` and
  // then back. The step is one world unit as a share of the map: 0.025 if it is 40 units wide.
  Blur(heights_, betweenTarget_, {1 / fit.skySize.x, 0});
  Blur(between_, heightsTarget_, {0, 1 / fit.skySize.y});
}

void LightMaps::ClearSky() {
  heightsTarget_.Bind();
  gpu::Clear({0, 0, 0, 1});
  sky_.drawn.Begin(Mat4(0));
}

void LightMaps::Blur(const gpu::Texture& from, const gpu::Target& to, Vec2 step) const {
  to.Bind();
  from.Bind(0);
  const gpu::Program& program = UseProgram(ProgramName::Blur, Mat4(1));
  program.Set("uRadius", Look::Current().skyRadii);
  program.Set("uStep", step);
  noBuffers_.DrawTriangles(3);
}

}  // namespace engine
