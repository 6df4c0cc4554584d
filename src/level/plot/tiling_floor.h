#pragma once

#include <span>

#include "level/plot/level_config.h"

class Src_TileNew;

// Covers a rectangular floor with copies of a tile, as children of a node at the floor's centre. A tile's
// length is along its x. All functions return the tiles in the order they were made.
class TilingFloor {
 public:
  using Tiles = std::vector<SceneObject*>;
  using Broken = std::span<SceneObject* const>;  // each tile gets a copy of one of these

  // The dimensions of the floor laid last: widths and columns along x, lengths and rows along z.
  static inline float roomWidth, roomLength, tileWidth, tileLength;
  static inline float tileCountX, tileCountZ, totalWidth, totalLength;
  static inline Vec3 tileScale = kOne;

  // These log an error and return no tiles if they can't lay the pattern.
  static Tiles InstantiateTilingTile(const SceneObject* floor, SceneObject* tileParentTrans,
                                     FloorTilingType tiling_type, const SceneObject* tile_template,
                                     bool isRandomRoate);
  // The last child of each tile is hidden and contains the loose fragments of `breaked_tile`.
  static Tiles InstantiateBreakableTile(const SceneObject* floor, SceneObject* tileParentTrans,
                                        FloorTilingType tiling_type, const SceneObject* tile,
                                        const SceneObject* breaked_tile);

  static Tiles TilingGridTile(const SceneObject* floor, const SceneObject* tile, SceneObject* tileParent,
                              bool isRandomRotate, Broken breakedTiles = {});
  // Shifts each row against the previous one by 1/`offset` of a tile.
  static Tiles TilingStripTile(const SceneObject* floor, const SceneObject* tile, SceneObject* tileParent,
                               int offset, bool isRandomRotate, Broken breakedTiles = {});
  static Tiles TilingDiagonalTile(const SceneObject* floor, const SceneObject* tile, SceneObject* tileParent);
  // These two patterns end in triangular tiles, whose templates must be loaded.
  static Tiles TilingFishboneTile(const SceneObject* floor, const SceneObject* tile, SceneObject* tileParent,
                                  Broken breakedTiles = {});
  static Tiles TilingHerringboneTile(const SceneObject* floor, const SceneObject* tile,
                                     SceneObject* tileParent);
  // Doesn't turn the tiles. Every other column is shifted by half a tile, and half tiles fill the ends.
  static std::vector<Src_TileNew*> TilingAllTile(const SceneObject* floor, const SceneObject* tile,
                                                 const SceneObject* tileLeft, const SceneObject* tileRight,
                                                 SceneObject* tileParent);

  static void CalculateRoomAndTile(const SceneObject* floor, const SceneObject* tile);
  static void TileScale();  // scales the tiles to fill the floor, unless they already fit its width
  static SceneObject* InstantiateTile(const SceneObject* tile, SceneObject* tileParent, Vec3 pos, Vec3 angle,
                                      Vec3 scale);
  static SceneObject* InstantiateBreakedTile(const SceneObject* tile, SceneObject* parent);

 private:
  static void MeasureRoom(const SceneObject* floor);
  static void CountTiles(float width, float length);
  static void LogMeasures(std::string_view moreOfTheTile = {});
  static float FitSlantedTiles(const SceneObject* floor, const SceneObject* tile);
  static Vec3 CellCentre(float column, float row);
  static void AddFishboneEnds(Tiles& tiles, const SceneObject* tile, SceneObject* tileParent,
                              Broken breakedTiles);
};
