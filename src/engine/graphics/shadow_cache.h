#pragma once

#include <array>
#include <optional>

#include "engine/graphics/gpu.h"
#include "engine/graphics/look.h"

namespace engine {

class RenderQueue;

// Caches the scenery's share of the sun's or the sky's shadow map. The map follows the camera, but the cache
// stays in place in the world. It is drawn in tiles: each when the map first reaches it, and again after a
// change there. Tiles far apart share a slot of the texture, so the world may be larger than the texture.
class ShadowCache {
 public:
  explicit ShadowCache(Sight light);

  void Invalidate(const Bounds& box);
  void Forget();

  // Draws the tiles that a map with this view still lacks; this binds the cache's own target. Returns false
  // if the map is too wide, too fine or too far from the world's origin for the cache.
  bool Cover(const Mat4& view, int texels, RenderQueue& queue);
  bool WasMostlyRedrawn() const { return isFresh_; }  // the last Cover had to draw most of its tiles
  void CopyToBound(const Mat4& view) const;

 private:
  static constexpr int kTiles = 16;  // per side

  struct Tiles {
    glm::ivec2 first, end;  // counted from the world's origin

    int Count() const { return (end.x - first.x) * (end.y - first.y); }
  };

  Bounds BoxOf(const Mat4& view) const;
  Tiles TilesUnder(const Bounds& lit) const;
  static glm::ivec2 SlotOf(glm::ivec2 tile);
  std::optional<glm::ivec2>& HeldFor(glm::ivec2 tile);
  Tiles MissingFrom(glm::ivec2 first, glm::ivec2 end);
  void Draw(Tiles tiles, RenderQueue& queue);

  Sight light_;
  Mat4 space_;
  float tileSide_;
  bool isFresh_ = false;
  gpu::Texture texture_;
  gpu::Target target_{texture_};
  gpu::VertexArray noBuffers_;
  std::array<std::optional<glm::ivec2>, kTiles * kTiles> held_;  // the tile in each slot of the texture
};

}  // namespace engine
