#pragma once

#include <optional>
#include <span>

#include "engine/graphics/casters.h"
#include "engine/graphics/kept_light.h"
#include "engine/scene/project.h"

namespace engine {

// The sun's shadow map and the sky's map of heights for one view. Each is drawn again only when something in
// it has changed.
class LightMaps {
 public:
  enum class Keeping { Nothing, Scenery };  // see KeptLight, which takes 10 MB
  explicit LightMaps(Keeping keeping = Keeping::Nothing);

  bool hasSky = true;  // without its soft shade, all that moves is drawn twice instead of three times

  static void ForgetAll();
  void Spoil(std::span<const Bounds> sceneryChanges);

  void Draw(Solids& solids, const LightFit& fit, LayerMask layers);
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
    std::optional<KeptLight> kept{};
  };

  void Forget();
  bool TakeNews(Light& light, const Solids& solids, const Mat4& view, float boneSlack);
  void BeginWithScenery(Light& light, Solids& solids, const Mat4& view, const gpu::Target& map);
  void DrawShadows(Solids& solids, const LightFit& fit);
  void DrawSky(Solids& solids, const LightFit& fit);
  void ClearSky();
  void Blur(const gpu::Texture& from, const gpu::Target& to, Vec2 step) const;

  std::optional<ShadowMap> shadow_{Look::Current().shadowSize};
  gpu::Texture heights_{gpu::Format::Rgb10, glm::ivec2(Look::Current().skySize)};
  gpu::Texture between_{gpu::Format::Rgb10, heights_.Size()};
  gpu::Target heightsTarget_{heights_, true}, betweenTarget_{between_};
  gpu::VertexArray noBuffers_;
  Light sun_{kBySun}, sky_{kBySky};
  Casters casters_;
  LayerMask layers_ = 0;
  int forgettings_ = 0;
};

}  // namespace engine
