/*
 * Turns mask pictures into grid cells without grass, and passes on the positions of cut grass.
 * SetPosList adds positions to a list shared by the whole class, and GetGrassPosList hands them
 * over and empties it, so each position is handed out once. The mask reader samples one pixel per
 * cell, while the overload without parameters stores the black pixels of road pictures in a save
 * document.
 */
#include "level/work/grass/cut_grass_data.h"

#include "engine/assets/assets.h"
#include "engine/graphics/texture.h"
#include "engine/storage/saves.h"

namespace {

constexpr float kMinGreen = 0.02f;
constexpr int kRoadShapeCount = 3;
constexpr float kBlack = 10 / 255.f;

// Green counts as missing below a small threshold, the other channels only at exactly 0. An
// unknown channel name makes no cell bare.
bool IsBare(Color pixel, std::string_view channel) {
  if (channel == "G") return pixel.g < kMinGreen;
  return (channel == "R" && pixel.r == 0) || (channel == "B" && pixel.b == 0) ||
         (channel == "A" && pixel.a == 0);
}

std::vector<Vec2> BlackPixels(const engine::Texture& texture) {
  std::vector<Vec2> pixels;
  for (int y = 0; y < texture.Height(); ++y) {
    for (int x = 0; x < texture.Width(); ++x) {
      const Color pixel = texture.Pixel(x, y);
      if (std::max({pixel.r, pixel.g, pixel.b}) < kBlack) pixels.emplace_back(x, y);
    }
  }
  return pixels;
}

}  // namespace

void CutGrassData::SetPosList(std::span<const Vec3> positions) {
  grassPosList->insert(grassPosList->end(), positions.begin(), positions.end());
}

std::optional<std::vector<Vec3>> CutGrassData::GetGrassPosList() {
  if (grassPosList->empty()) return std::nullopt;
  std::vector<Vec3> positions = *grassPosList;
  grassPosList->clear();
  return positions;
}

std::vector<GridCell> CutGrassData::LoadMaskTextureCompleted(const engine::Texture* texture,
                                                             std::string_view storageName,
                                                             std::string_view colorRGB) {
  std::vector<GridCell> bare;
  // A mask 1024 wide gives a step of 4, so cell (0, 0) reads pixel (3, 3). If it is only 512 high,
  // 128 rows are read and the others keep their grass.
  const int step = texture ? texture->Width() / kGridSize : 0;
  if (step == 0) return bare;
  // The last pixel of each cell decides whether the cell is bare.
  const int rows = std::min(texture->Height() / step, kGridSize);
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < kGridSize; ++column) {
      const Color pixel = texture->Pixel((column + 1) * step - 1, (row + 1) * step - 1);
      if (IsBare(pixel, colorRGB)) bare.push_back({row, column});
    }
  }
  return bare;
}

void CutGrassData::LoadMaskTextureCompleted() {
  std::vector<std::vector<Vec2>> shapes;
  for (int number = 1; number <= kRoadShapeCount; ++number) {
    const auto texture =
        engine::LoadNow<engine::Texture>(Concat("builtin/CutGrass/GrassRoadSharp_", number, ".png"));
    // One missing picture ends the run before anything is saved, so the document never holds an
    // incomplete set.
    if (!texture) return;
    shapes.push_back(BlackPixels(*texture));
    Log("listPart.count:", shapes.back().size());
  }
  engine::Saves::Document("CutGrassMaskTextureFile").Set("CutGrassMaskTexture", shapes);
  Log("生成成功");
}
