/*
 * Checks how a mask texture becomes a list of bare cells, how cut places are passed on, and what
 * the mask tool writes to the saves. The mask and the places go through static functions of
 * CutGrassData, and reading the list of places empties it.
 */
#include "level/work/grass/cut_grass_data.h"

#include "engine/graphics/texture.h"
#include "engine/storage/saves.h"
#include "support/game_test.h"

namespace {

using CutGrassDataTest = GameTestBase;

TEST_F(CutGrassDataTest, AMaskNamesItsBareCells) {
  constexpr Color kNothing{0, 0, 0, 0};
  const struct {
    int size, x, y;
    Color pixel;
    const char* channel;
    std::vector<GridCell> bare;
  } cases[] = {
      {256, 10, 20, {1, 5 / 255.f, 1, 1}, "G", {{20, 10}}},
      {256, 10, 20, {1, 6 / 255.f, 1, 1}, "G", {}},
      {256, 10, 20, {0, 0, 0, 1 / 255.f}, "A", {}},
      {256, 10, 20, kNothing, "X", {}},
      {512, 3, 5, kNothing, "A", {{2, 1}}},
      {512, 2, 5, kNothing, "A", {}},     // only the last texel of a cell is read
      {300, 280, 10, kNothing, "R", {}},  // outside the grid
      {128, 10, 20, kNothing, "B", {}},
  };
  // A cell is named row first: pixel x 10, y 20 gives {20, 10}. At size 512 two texels share a
  // cell, so x 3, y 5 gives {2, 1}. The fill, Color{}, has to count as grass, or more cells would
  // be listed.
  for (const auto& [size, x, y, pixel, channel, bare] : cases) {
    engine::Texture mask(size, size, Color{});
    mask.SetPixel(x, y, pixel);
    EXPECT_EQ(CutGrassData::LoadMaskTextureCompleted(&mask, "", channel), bare) << size << channel << x;
  }
  EXPECT_THAT(CutGrassData::LoadMaskTextureCompleted(nullptr, "", "G"), IsEmpty());
}

TEST_F(CutGrassDataTest, CutPlacesAreHandedOverOnce) {
  CutGrassData::SetPosList(std::vector{kUp, kOne});
  EXPECT_EQ(CutGrassData::GetGrassPosList(), (std::vector{kUp, kOne}));
  EXPECT_EQ(CutGrassData::GetGrassPosList(), std::nullopt);
}

TEST_F(CutGrassDataTest, TheToolSavesTheRoadShapes) {
  CutGrassData::LoadMaskTextureCompleted();
  const auto shapes = engine::Saves::Document("CutGrassMaskTextureFile")
                          .Get<std::vector<std::vector<Vec2>>>("CutGrassMaskTexture");
  ASSERT_EQ(shapes.size(), 3u);
  EXPECT_NEAR(shapes[0].size(), 256 * 256 / 10, 600);
}

}  // namespace
