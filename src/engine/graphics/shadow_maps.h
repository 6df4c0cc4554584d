#pragma once

#include <optional>
#include <span>

#include "engine/graphics/casters.h"
#include "engine/graphics/shadow_cache.h"
#include "engine/scene/project.h"

namespace engine {

// The two shadow maps of one view: the sun's and, for soft shade, the sky's, which contains heights. Each is
// drawn again only when something in it has changed.
class ShadowMaps {
 public:
  enum class Caching { Nothing, Scenery };  // see ShadowCache, which takes 10 MB
  explicit ShadowMaps(Caching keeping = Caching::Nothing);

  bool hasSkyShade = true;  // soft shade from the sky, for which moving things are drawn once more

  static void ForgetAll();
  void Invalidate(std::span<const Bounds> sceneryChanges);

  void Draw(RenderQueue& queue, const ShadowFit& fit, LayerMask layers);
  void Bind() const;

 private:
  struct ShadowMap {
    explicit ShadowMap(int size) : texture(gpu::Format::Depth, glm::ivec2(size)) {}

    gpu::Texture texture;
    gpu::Target target{texture};
  };
  struct Light {
    Sight sight;
    Casters drawn{};
    std::optional<ShadowCache> kept{};
  };

  void Forget();
  bool TakeChanges(Light& light, const RenderQueue& queue, const Mat4& view, float boneSlack);
  void BeginWithScenery(Light& light, RenderQueue& queue, const Mat4& view, const gpu::Target& map);
  void DrawShadowMap(RenderQueue& queue, const ShadowFit& fit);
  void DrawSkyMap(RenderQueue& queue, const ShadowFit& fit);
  void ClearSkyMap();
  void Blur(const gpu::Texture& from, const gpu::Target& to, Vec2 step) const;

  std::optional<ShadowMap> shadow_{Look::Current().shadowSize};
  gpu::Texture heights_{gpu::Format::Rgb10, glm::ivec2(Look::Current().skySize)};
  gpu::Texture between_{gpu::Format::Rgb10, heights_.Size()};
  gpu::Target heightsTarget_{heights_, /*withDepth=*/true}, betweenTarget_{between_};
  gpu::VertexArray noBuffers_;
  Light sun_{kBySun}, sky_{kBySky};
  Casters casters_;
  LayerMask layers_ = 0;
  int resets_ = 0;
};

}  // namespace engine
