#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/json.h"

namespace engine {

namespace gpu {
class Texture;
}
struct Drawing;
struct PictureRecipe;

struct Texel {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  static Texel Of(Color color);
  bool operator==(const Texel&) const = default;
};

// A .png or .jpg file, or an entry of a folder's catalog.json (see picture.h). Row 0 is the lowest. The
// texels stay readable; changes are uploaded when the texture is next bound.
class Texture : public Asset {
 public:
  Texture(int width, int height, Color fill);
  // A texture without texels. It is drawn from the recipe at its first use or, if `recipe` is null, by a
  // camera.
  Texture(glm::ivec2 size, std::shared_ptr<const PictureRecipe> recipe);
  ~Texture() override;

  // Reads a picture file, such as PNG or JPEG. Null if it isn't one, or is too large.
  static std::shared_ptr<Texture> Decode(std::string_view fileBytes);

  int Width() const { return size_.x; }
  int Height() const { return size_.y; }
  glm::ivec2 Size() const { return size_; }

  std::span<const Texel> Texels() const { return texels_; }
  Color Pixel(int x, int y) const;  // clamped to the edges
  void SetPixel(int x, int y, Color color);
  void Fill(Color color);
  // Returns all texels. The caller may only change those from `min` up to, but not including, `max`.
  std::span<Texel> Edit(glm::ivec2 min, glm::ivec2 max);
  // Returns the lowest and the highest alpha from `min` up to `max`, perhaps including a few texels around
  // that area. This is fast where nothing has changed since the last call.
  std::pair<uint8_t, uint8_t> AlphaRange(glm::ivec2 min, glm::ivec2 max) const;
  uint32_t Revision() const { return revision_; }  // rises with each change

  // Call Bind and Upload only inside a draw pass. The colours of textures that were drawn by a camera or
  // from a recipe are premultiplied by alpha, those of files and masks aren't.
  void Bind(int unit) const;
  bool IsPremultiplied() const { return texels_.empty(); }
  gpu::Texture& Upload() const;

 private:
  struct Block {
    uint8_t min = 255, max = 0;  // these values mean that the block hasn't been measured
  };
  std::span<Block> BlocksOf(int row, int fromX, int toX) const;

  glm::ivec2 size_;
  std::vector<Texel> texels_;
  std::shared_ptr<const PictureRecipe> recipe_;
  mutable std::vector<Block> blocks_;  // empty until AlphaRange is first called
  uint32_t revision_ = 0;
  mutable glm::ivec2 changedMin_{0}, changedMax_{0};
  mutable std::shared_ptr<gpu::Texture> uploaded_;
  mutable int context_ = 0;  // the GL context that `uploaded_` belongs to
};

// A picture for the interface: a whole texture, or a drawing made of the interface's own shapes.
class Sprite : public Asset {
 public:
  static std::shared_ptr<Sprite> Create(std::shared_ptr<Texture> texture, Vec2 pivot);  // new on each call
  static std::shared_ptr<Sprite> FromAsset(std::shared_ptr<Asset> asset);  // from a texture; pivot (0, 0)

  std::shared_ptr<Texture> texture;
  std::shared_ptr<const Drawing> drawing;
  Vec2 size{};   // in pixels
  Vec2 pivot{};  // 0 to 1 from the lower left
};

}  // namespace engine
