/*
 * Keeps the sun's depth map and the sky's height map of one view, and redraws each only when the
 * casters under it differ from those it was last drawn with. TakeChanges compares the lists. If
 * they differ, the scenery is laid down first, copied from the cache where that can cover the map,
 * and the other casters are drawn on top. Forgetting a light's list is what forces a redraw.
 */
#include "engine/graphics/shadow_maps.h"

#include "engine/graphics/graphics.h"
#include "engine/graphics/render_queue.h"

namespace engine {
namespace {

// How far a bone may move before the sky's shadow map is redrawn. That map is coarse and blurred, so a
// character that only breathes needs no new one.
constexpr float kSkyBoneSlack = 0.05f;

PerRun<int> resets;

}  // namespace

ShadowMaps::ShadowMaps(Caching keeping) {
  if (keeping == Caching::Nothing) return;
  for (Light* light : {&sun_, &sky_}) light->kept.emplace(light->sight);
}

// No instance is at hand here, so this raises a shared count. Each instance compares it with its
// own resets_ at its next Draw.
void ShadowMaps::ForgetAll() { ++*resets; }

void ShadowMaps::Forget() {
  for (Light* light : {&sun_, &sky_}) {
    light->drawn.Forget();
    if (light->kept) light->kept->Forget();
  }
}

void ShadowMaps::Invalidate(std::span<const Bounds> sceneryChanges) {
  for (const Bounds& box : sceneryChanges) {
    for (Light* light : {&sun_, &sky_}) {
      light->drawn.Forget();
      if (light->kept) light->kept->Invalidate(box);
    }
  }
}

void ShadowMaps::Draw(RenderQueue& queue, const ShadowFit& fit, LayerMask layers) {
  if (resets_ != *resets || layers_ != layers) Forget();
  resets_ = *resets;
  layers_ = layers;
  // The new texture has no content yet, so the sun's list must go too. The sky's map keeps its
  // size.
  if (shadow_->texture.Size().x != fit.shadowSize) {
    shadow_.emplace(fit.shadowSize);
    sun_.drawn.Forget();
  }
  if (TakeChanges(sun_, queue, fit.shadowView, 0)) {
    DrawShadowMap(queue, fit);
    // A scene's first frame would draw all scenery three times, so it leaves out the sky's soft shade. Nobody
    // misses it for one frame.
    if (sun_.kept && queue.HasScenery() && sun_.kept->WasMostlyRedrawn() && !Graphics::IsStill())
      return ClearSkyMap();
  }
  if (!hasSkyShade) return ClearSkyMap();
  if (TakeChanges(sky_, queue, fit.skyView, kSkyBoneSlack)) DrawSkyMap(queue, fit);
}

void ShadowMaps::Bind() const {
  shadow_->texture.Bind(gpu::kShadowUnit);
  heights_.Bind(gpu::kSkyUnit);
}

bool ShadowMaps::TakeChanges(Light& light, const RenderQueue& queue, const Mat4& view, float boneSlack) {
  casters_.Begin(view);
  queue.List(light.sight, casters_);
  // light.drawn stays at the state that the map shows, not at the last frame's, so slow movement
  // adds up: at 0.02 a frame, a bone passes the sky's slack of 0.05 in the third frame.
  if (casters_.IsLike(light.drawn, boneSlack)) return false;
  light.drawn = casters_;
  return true;
}

void ShadowMaps::BeginWithScenery(Light& light, RenderQueue& queue, const Mat4& view,
                                  const gpu::Target& map) {
  const bool isKept = light.kept && queue.HasScenery() && light.kept->Cover(view, map.Size().x, queue);
  // Cover may have bound the cache's target, so the map is bound only now.
  map.Bind();
  gpu::Clear({0, 0, 0, 1});
  if (isKept) return light.kept->CopyToBound(view);
  queue.DrawSceneryIn(light.sight, view, light.sight == kBySun ? ProgramName::Depth : ProgramName::Height);
}

void ShadowMaps::DrawShadowMap(RenderQueue& queue, const ShadowFit& fit) {
  // Set before BeginWithScenery, so that it also applies to tiles drawn into the cache.
  gpu::SetDepthSlope(Look::Current().shadowSlope);
  BeginWithScenery(sun_, queue, fit.shadowView, shadow_->target);
  queue.DrawShadows(fit.shadowView);
  gpu::SetDepthSlope({0, 0});
}

void ShadowMaps::DrawSkyMap(RenderQueue& queue, const ShadowFit& fit) {
  BeginWithScenery(sky_, queue, fit.skyView, heightsTarget_);
  queue.DrawHeights(fit.skyView);
  // The target still has the depth of the things just drawn, which could hide the blur's triangle.
  gpu::SetDepth(gpu::Depth::Off);
  gpu::SetCull(gpu::Cull::Off);
  // A texture can't be read while it is drawn into, so the blur goes across into between_ and then
  // back into heights_, which Bind uses.
  Blur(heights_, betweenTarget_, {1 / fit.skySize.x, 0});
  Blur(between_, heightsTarget_, {0, 1 / fit.skySize.y});
}

void ShadowMaps::ClearSkyMap() {
  heightsTarget_.Bind();
  gpu::Clear({0, 0, 0, 1});
  // The cleared map no longer matches its list. Without this, unchanged casters would leave it
  // blank.
  sky_.drawn.Forget();
}

void ShadowMaps::Blur(const gpu::Texture& from, const gpu::Target& to, Vec2 step) const {
  to.Bind();
  from.Bind(0);
  const gpu::Program& program = UseProgram(ProgramName::Blur, Mat4(1));
  program.Set("uRadius", Look::Current().skyRadii);
  program.Set("uStep", step);
  noBuffers_.DrawTriangles(3);
}

}  // namespace engine
