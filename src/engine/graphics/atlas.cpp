/*
 * Copies pictures into one square texture and records where each one went. Pack only works out
 * boxes for a given scale. The constructor calls it with smaller and smaller scales until
 * everything fits, then copies the texels.
 */
#include "engine/graphics/atlas.h"

#include <numeric>

#include "engine/graphics/texture.h"

namespace engine {
namespace {

constexpr float kShrinks = 0.85f;

struct Box {
  glm::ivec2 corner{}, size{};
};

// Packs the pictures in rows, the tallest first. Returns nothing if they don't fit.
std::optional<std::vector<Box>> Pack(std::span<const Texture* const> pictures, float scale, int side) {
  std::vector<size_t> order(pictures.size());
  std::iota(order.begin(), order.end(), 0);
  // The index breaks ties between equal heights, so the same pictures give the same layout on each
  // run.
  std::ranges::sort(order, {}, [&](size_t i) { return std::pair(-pictures[i]->Height(), i); });
  std::vector<Box> boxes(pictures.size());
  glm::ivec2 next{};
  int rowHeight = 0;
  for (const size_t i : order) {
    const glm::ivec2 size = glm::max(glm::ivec2(Vec2(pictures[i]->Size()) * scale), 1);
    // With side 100, a picture 60 wide and 40 high goes to (0, 0). One 50 wide would end at 110,
    // so it starts a new row at (0, 40).
    if (next.x + size.x > side) {
      next = {0, next.y + rowHeight};
      rowHeight = 0;
    }
    rowHeight = std::max(rowHeight, size.y);
    // Tested after the row break, so a picture wider than the whole side fails here even in an
    // empty row.
    if (size.x > side || next.y + size.y > side) return std::nullopt;
    boxes[i] = {next, size};
    next.x += size.x;
  }
  return boxes;
}

}  // namespace

Atlas::Atlas(std::span<const std::shared_ptr<Texture>> pictures, int side) : places(pictures.size()) {
  std::vector<const Texture*> each;
  for (const std::shared_ptr<Texture>& picture : pictures) {
    // A texture that is passed several times is packed only once.
    if (picture && !picture->Texels().empty() && !std::ranges::count(each, picture.get()))
      each.push_back(picture.get());
  }
  if (each.empty()) return;
  float scale = 1;
  std::optional<std::vector<Box>> boxes = Pack(each, scale, side);
  // No picture gets smaller than 1 by 1, so this only ends if the square has room for that many
  // texels. The scales tried are 1, 0.85, 0.7225 and so on.
  while (!boxes) {
    scale *= kShrinks;
    boxes = Pack(each, scale, side);
  }

  texture = std::make_shared<Texture>(side, side, Color{0, 0, 0, 0});
  const std::span<Texel> texels = texture->Edit({0, 0}, texture->Size());
  for (size_t i = 0; i < each.size(); i++) {
    const auto [corner, size] = (*boxes)[i];
    for (int y = 0; y < size.y; y++) {
      for (int x = 0; x < size.x; x++) {
        // Takes the source texel under the middle of each target texel. From 10 texels to 8, x = 0
        // reads 10 / 16 = 0 and x = 7 reads 150 / 16 = 9, so it stays in range.
        const glm::ivec2 from = (glm::ivec2(x, y) * 2 + 1) * each[i]->Size() / (size * 2);
        texels[(corner.y + y) * side + corner.x + x] = each[i]->Texels()[from.y * each[i]->Width() + from.x];
      }
    }
    // Gives each copy of a repeated picture the same place.
    for (size_t at = 0; at < pictures.size(); at++) {
      if (pictures[at].get() == each[i]) places[at] = Vec4(corner, size) / float(side);
    }
  }
}

}  // namespace engine
