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

inline constexpr float kCellSize = 0.05f;  // coarser cells close the gaps between furniture
inline constexpr float kCellHeight = 0.025f;
inline constexpr int kTileCells = 48;
inline constexpr float kTileSize = kTileCells * kCellSize;
inline constexpr float kGrowth = kWalkerRadius + 0.04f;  // for the capsule's skin and the cells' rounding
inline constexpr float kSamePlace = 0.001f;
inline constexpr unsigned short kWalkable = 1;

// The ground of a surface in cells, tile by tile, and what obstacles leave of each. The last few grounds
// outlast their scenes, so that the way home costs next to nothing.
class TiledGround {
 public:
  // In cells from the tile's corner; none: nothing to walk on.
  using Polygons = std::shared_ptr<const rcPolyMesh>;
  struct Order {
    size_t tile;
    uint64_t signature;  // of the obstacles on it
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

  // Gives each order its polygons. With `remember`, an equal order will find them again.
  void Carve(std::span<Order> orders, std::span<const Footprint> obstacles, bool remember);

  glm::vec3 min{}, max{};
  glm::ivec2 count{};  // of tiles; none without ground

 private:
  struct Tile {
    size_t model;  // the first one with the same cells
    std::shared_ptr<const rcCompactHeightfield> field{};
    std::optional<Polygons> bare{};  // only of a model
    std::optional<Order> remembered{};
  };

  glm::vec2 CornerOf(size_t tile) const;  // with its border
  void Voxelise(size_t tile, std::span<const glm::vec3> triangles);
  Polygons PolygonsOf(size_t tile, std::span<const Footprint> obstacles) const;

  std::vector<Tile> tiles_;
};

}  // namespace engine::navigation
