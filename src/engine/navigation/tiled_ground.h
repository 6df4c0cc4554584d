#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/navigation/footprint.h"

struct rcCompactHeightfield;
struct rcPolyMesh;

namespace engine::navigation {

inline constexpr float kCellSize = 0.05f;  // with larger cells, gaps between furniture would close
inline constexpr float kCellHeight = 0.025f;
inline constexpr int kTileCells = 48;
inline constexpr float kTileSize = kTileCells * kCellSize;
// Obstacles are enlarged by the walker's radius, and by a margin for the capsule's skin and cell rounding.
inline constexpr float kGrowth = kWalkerRadius + 0.04f;
inline constexpr float kSamePlace = 0.001f;
inline constexpr unsigned short kWalkable = 1;

// Divides the ground of a surface into tiles of small cells, and finds the polygons that obstacles leave free
// in each tile. The last few grounds are kept between scenes, so that returning home takes hardly any time.
class TiledGround {
 public:
  // Coordinates are in cells from the tile's corner. Null if there is nothing to walk on.
  using Polygons = std::shared_ptr<const rcPolyMesh>;
  struct Order {
    size_t tile;
    uint64_t signature;  // of the obstacles on the tile
    Polygons polygons{};
  };
  struct TileRange {
    glm::ivec2 first, last;
  };

  // Triangles in the world, three points each.
  static std::shared_ptr<TiledGround> Of(std::span<const glm::vec3> triangles);
  explicit TiledGround(std::span<const glm::vec3> triangles);

  bool HasGround(size_t tile) const { return tiles_[tile].field != nullptr; }
  glm::ivec2 PlaceOf(size_t tile) const { return {tile % count.x, tile / count.x}; }
  TileRange TilesUnder(const Footprint& obstacle) const;

  // Fills in the polygons of each order. With `remember`, keeps them for the next order with the same tile
  // and obstacles.
  void Carve(std::span<Order> orders, std::span<const Footprint> obstacles, bool remember);

  glm::vec3 min{}, max{};
  glm::ivec2 count{};  // number of tiles; 0 without ground

 private:
  struct Tile {
    size_t model;  // index of the first tile with the same cells
    std::shared_ptr<const rcCompactHeightfield> field{};
    std::optional<Polygons> bare{};  // polygons without obstacles; only set in the first of equal tiles
    std::optional<Order> remembered{};
  };

  glm::vec2 CornerOf(size_t tile) const;  // including the border
  void Voxelise(size_t tile, std::span<const glm::vec3> triangles);
  Polygons PolygonsOf(size_t tile, std::span<const Footprint> obstacles) const;

  std::vector<Tile> tiles_;
};

}  // namespace engine::navigation
