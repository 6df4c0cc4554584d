/*
 * Keeps a picture's texels in memory and brings its copy on the GPU up to date when it is bound.
 * SetPixel and Fill go through Edit, which widens the changed area for the next Upload and resets
 * the blocks of alpha that AlphaRange measures on demand. Textures from a recipe or for a camera
 * have no texels: an empty texels_ marks them, and reading them gives fixed values.
 */
#include "engine/graphics/texture.h"

#include <stb_image.h>

#include <cstring>

#include "engine/graphics/gpu.h"
#include "engine/graphics/picture.h"

namespace engine {
namespace {
constexpr int kLargestSide = 8192;
constexpr int kMaxFilePixels = 1 << 23;  // a small file can take seconds to unpack, and a gigabyte of memory
constexpr int kBlockSide = 4;

// Rounds up, so a last block that is only partly filled counts too: 5 texels need 2 blocks.
int BlocksFor(int texels) { return (texels + kBlockSide - 1) / kBlockSide; }

uint8_t ToByte(float value) { return static_cast<uint8_t>(ToInt(Clamp01(value) * 255 + 0.5f)); }
}  // namespace

Texel Texel::Of(Color color) { return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)}; }

// Sizes below 1 become 1, so a texture made here has at least one texel and isn't taken for one
// without any. size_ must stay declared before texels_, which is sized by it.
Texture::Texture(int width, int height, Color fill)
    : size_(glm::clamp(glm::ivec2(width, height), 1, kLargestSide)),
      texels_(size_.x * size_.y, Texel::Of(fill)) {}

Texture::Texture(glm::ivec2 size, std::shared_ptr<const PictureRecipe> recipe)
    : size_(glm::clamp(size, 1, kLargestSide)), recipe_(std::move(recipe)) {}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Decode(std::string_view fileBytes) {
  const auto* bytes = reinterpret_cast<const stbi_uc*>(fileBytes.data());
  const int length = ToInt(fileBytes.size());
  int width = 0, height = 0, channels = 0;
  // A download may claim any size, so check before allocating memory.
  if (!stbi_info_from_memory(bytes, length, &width, &height, &channels)) return nullptr;
  // The sides are checked first, which keeps the product within an int. A picture 8192 wide may be
  // at most 1024 high.
  if (std::max(width, height) > kLargestSide || width * height > kMaxFilePixels) return nullptr;
  // Asks for four channels whatever the file has, so that rows can be copied straight into texels.
  const std::unique_ptr<stbi_uc, void (*)(void*)> rows(
      stbi_load_from_memory(bytes, length, &width, &height, &channels, sizeof(Texel)), stbi_image_free);
  if (!rows) return nullptr;

  auto texture = std::make_shared<Texture>(width, height, Color{});
  const size_t rowBytes = width * sizeof(Texel);
  for (int y = 0; y < height; y++) {
    // Files start with the top row but row 0 here is the lowest, so rows are flipped: of three,
    // the last goes to y = 0.
    std::memcpy(&texture->texels_[y * width], rows.get() + (height - 1 - y) * rowBytes, rowBytes);
  }
  return texture;
}

Color Texture::Pixel(int x, int y) const {
  if (texels_.empty()) return {0, 0, 0, 0};
  const Texel texel = texels_[std::clamp(y, 0, size_.y - 1) * size_.x + std::clamp(x, 0, size_.x - 1)];
  return {texel.r / 255.f, texel.g / 255.f, texel.b / 255.f, texel.a / 255.f};
}

void Texture::SetPixel(int x, int y, Color color) {
  // Positions outside are ignored, whereas Pixel clamps them to the edge.
  if (texels_.empty() || x < 0 || y < 0 || x >= size_.x || y >= size_.y) return;
  Edit({x, y}, {x + 1, y + 1})[y * size_.x + x] = Texel::Of(color);
}

void Texture::Fill(Color color) { std::ranges::fill(Edit({0, 0}, size_), Texel::Of(color)); }

// The area is noted before the caller writes. Write to the span before the next Upload or
// AlphaRange, and call Edit again for later changes.
std::span<Texel> Texture::Edit(glm::ivec2 min, glm::ivec2 max) {
  revision_++;
  if (texels_.empty()) return {};
  // Equal corners mean that nothing waits for upload. Otherwise the area grows to hold both edits:
  // columns 10 to 12 and then 20 to 22 give 10 to 22.
  const bool wasClean = changedMin_ == changedMax_;
  changedMin_ = glm::max(wasClean ? min : glm::min(changedMin_, min), 0);
  changedMax_ = glm::min(wasClean ? max : glm::max(changedMax_, max), size_);
  if (blocks_.empty()) return texels_;
  // Takes in each row of blocks that the area touches: y from 5 up to 9 resets rows 1 and 2.
  for (int row = std::max(min.y, 0) / kBlockSide; row < BlocksFor(std::min(max.y, size_.y)); row++)
    std::ranges::fill(BlocksOf(row, min.x, max.x), Block{});
  return texels_;
}

std::span<Texture::Block> Texture::BlocksOf(int row, int fromX, int toX) const {
  const int first = std::clamp(fromX, 0, size_.x) / kBlockSide, end = BlocksFor(std::clamp(toX, 0, size_.x));
  // The count is kept from going negative, which would turn into a huge size when the range is
  // reversed.
  return std::span(blocks_).subspan(row * BlocksFor(size_.x) + first, std::max(end - first, 0));
}

std::pair<uint8_t, uint8_t> Texture::AlphaRange(glm::ivec2 min, glm::ivec2 max) const {
  // Nothing is known about the alpha without texels, so this gives the widest range.
  if (texels_.empty()) return {0, 255};
  const int columns = BlocksFor(size_.x);
  // Adds unmeasured blocks on the first call and does nothing later, since the size never changes.
  blocks_.resize(columns * BlocksFor(size_.y));
  const auto measure = [&](Block& block) {
    const int index = &block - blocks_.data();
    const glm::ivec2 first = glm::ivec2(index % columns, index / columns) * kBlockSide;
    // Blocks at the right and upper edges may be cut short.
    const glm::ivec2 end = glm::min(first + kBlockSide, size_);
    for (int y = first.y; y < end.y; y++) {
      for (int x = first.x; x < end.x; x++) {
        const uint8_t alpha = texels_[y * size_.x + x].a;
        block = {std::min(block.min, alpha), std::max(block.max, alpha)};
      }
    }
  };
  Block all;
  for (int row = std::max(min.y, 0) / kBlockSide; row < BlocksFor(std::min(max.y, size_.y)); row++) {
    for (Block& block : BlocksOf(row, min.x, max.x)) {
      // A measured block has at least one texel, so its lowest alpha can't be above its highest.
      if (block.min > block.max) measure(block);
      all = {std::min(all.min, block.min), std::max(all.max, block.max)};
    }
  }
  return {all.min, all.max};
}

gpu::Texture& Texture::Upload() const {
  if (context_ != gpu::Context()) {
    context_ = gpu::Context();
    uploaded_ =
        std::make_shared<gpu::Texture>(gpu::Format::Rgba8, size_, texels_.empty() ? nullptr : texels_.data());
    // Comes before the recipe's order, so that clearing can't wipe the finished picture.
    if (texels_.empty()) uploaded_->Clear();
    if (recipe_) detail::OrderPicture(recipe_, uploaded_);
  } else if (changedMin_.x < changedMax_.x && changedMin_.y < changedMax_.y) {
    // Only textures with texels get here, because Edit notes no area for the others.
    uploaded_->Update(changedMin_, changedMax_ - changedMin_, texels_.data());
  }
  // A new GPU texture already received all texels, so the area is reset in both cases.
  changedMin_ = changedMax_ = {0, 0};
  return *uploaded_;
}

void Texture::Bind(int unit) const { Upload().Bind(unit); }

std::shared_ptr<Sprite> Sprite::Create(std::shared_ptr<Texture> texture, Vec2 pivot) {
  if (!texture) return nullptr;
  auto sprite = std::make_shared<Sprite>();
  sprite->address = texture->address;
  sprite->size = texture->Size();
  sprite->pivot = pivot;
  // Moved last, because the address and size are read from it above.
  sprite->texture = std::move(texture);
  return sprite;
}

std::shared_ptr<Sprite> Sprite::FromAsset(std::shared_ptr<Asset> asset) {
  // An asset that isn't a texture becomes null here, and Create then returns null.
  return Create(std::dynamic_pointer_cast<Texture>(asset), {0, 0});
}

}  // namespace engine
