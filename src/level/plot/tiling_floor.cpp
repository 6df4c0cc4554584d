/*
 * Works out how many tiles a floor needs and lays copies of a template in one of several patterns.
 * Each pattern first measures the floor and the tile into static fields, which the next floor
 * overwrites. Some then scale the tile so that whole columns fill the room, and this must happen
 * before CellCentre derives places from the sizes. For breakable floors, the broken tile is
 * shattered once and each laid tile receives a copy of the fragments.
 */
#include "level/plot/tiling_floor.h"

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/mesh/shatter.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/plot/pieces.h"
#include "level/plot/src_tile_new.h"
#include "level/work/crash_tile_fragment.h"
#include "state/global_data.h"

using namespace construction;
using enum FloorTilingType;

namespace {

constexpr float kRootOfTwo = 1.4142135f;
constexpr float kHairline = 1e-4f;  // smaller gaps and overlaps are rounding errors
constexpr int kHalfOffset = 2, kFifthOffset = 5;
constexpr int kBrokenPatterns = 5;
constexpr int kFragments = 3, kMaxEndFragments = 8;
constexpr uint32_t kShatterSeed = 0;
constexpr Vec3 kAcross{0, 90, 0};

Vec3 ShownSize(const SceneObject* object) {
  return RendererOf(object, "floor and tiles")->WorldBounds().Size();
}

// A quarter turn puts a tile's length along the room's z. Random turns suit square tiles only,
// because 0 and 180 degrees leave the length along x, while the cells are measured for a quarter
// turn.
Vec3 TileTurn(bool atRandom) {
  return atRandom ? kAcross * static_cast<float>(Random::Range(0, 4)) : kAcross;
}

TilingFloor::Tiles NoSuchPattern() {
  Error("地板铺设失败");
  return {};
}

void AddBroken(SceneObject* tile, TilingFloor::Broken broken) {
  if (!broken.empty())
    TilingFloor::InstantiateBreakedTile(broken[Random::Range(0, static_cast<int>(broken.size()))], tile);
}

// The root is made inactive before the fragments get their colliders and bodies, so that they
// don't act while they are a mere pattern. The caller must destroy it.
SceneObject* ShatteredCopy(const SceneObject* whole, int pieces) {
  const engine::Renderer& look = *RendererOf(whole, "broken tiles");
  SceneObject* root = SceneObject::Create(whole->name + " fragments");
  root->SetActive(false);
  for (const engine::Shard& shard :
       engine::Shatter(*Required(look.GetMesh(), "a mesh on its broken tiles"), kShatterSeed, pieces)) {
    SceneObject* fragment = CreateNode("fragment", root, shard.place);
    fragment->SetLayer(TagLayer::layer_PHY_Tile());
    auto* renderer = fragment->Add<engine::MeshRenderer>();
    renderer->SetMesh(shard.mesh);
    renderer->SetMaterial(look.SharedMaterial());
    fragment->Add<engine::MeshCollider>()->SetConvex(true);
    fragment->Add<engine::RigidBody>();
    fragment->Add<CrashTileFragment>();
  }
  return root;
}

// A copy of a shared shape with the material of `model`.
SceneObject* ShapeLike(std::string_view shape, const SceneObject* model) {
  const auto* look = model->NeedInChildren<engine::Renderer>(true);
  SceneObject* copy = Copy(Required(GlobalData::GetTemplate(shape), Concat(shape, " loaded")));
  RendererOf(copy, shape)->SetMaterial(look->SharedMaterial());
  return copy;
}

}  // namespace

TilingFloor::Tiles TilingFloor::InstantiateTilingTile(const SceneObject* floor, SceneObject* tileParentTrans,
                                                      FloorTilingType tiling_type,
                                                      const SceneObject* tile_template, bool isRandomRoate) {
  switch (tiling_type) {
    case 平铺:
      return TilingGridTile(floor, tile_template, tileParentTrans, isRandomRoate);
    case 斜铺:
      return TilingDiagonalTile(floor, tile_template, tileParentTrans);
    case 工字铺:
      return TilingStripTile(floor, tile_template, tileParentTrans, kHalfOffset, isRandomRoate);
    case 步步高铺:
      return TilingStripTile(floor, tile_template, tileParentTrans, kFifthOffset, isRandomRoate);
    case 鱼骨铺:
      return TilingFishboneTile(floor, tile_template, tileParentTrans);
    default:
      return NoSuchPattern();
  }
}

TilingFloor::Tiles TilingFloor::InstantiateBreakableTile(const SceneObject* floor,
                                                         SceneObject* tileParentTrans,
                                                         FloorTilingType tiling_type, const SceneObject* tile,
                                                         const SceneObject* breaked_tile) {
  Log("开始切片 ", Time::Real());
  // All broken tiles are copies of the first one, so they share their meshes and draw calls.
  Tiles broken{ShatteredCopy(breaked_tile, kFragments)};
  while (std::ssize(broken) < kBrokenPatterns) broken.push_back(Copy(broken.front()));
  Log("完成切片 ", Time::Real());

  // The patterns are destroyed below whichever case returns, even for 斜铺, which has no breakable
  // form and yields no tiles.
  const auto lay = [&] {
    switch (tiling_type) {
      case 平铺:
        return TilingGridTile(floor, tile, tileParentTrans, /*isRandomRotate=*/false, broken);
      case 工字铺:
        return TilingStripTile(floor, tile, tileParentTrans, kHalfOffset, /*isRandomRotate=*/false, broken);
      case 步步高铺:
        return TilingStripTile(floor, tile, tileParentTrans, kFifthOffset, /*isRandomRotate=*/false, broken);
      case 鱼骨铺:
        return TilingFishboneTile(floor, tile, tileParentTrans, broken);
      default:
        return NoSuchPattern();
    }
  };
  Tiles tiles = lay();
  for (SceneObject* pattern : broken) DestroyNow(pattern);
  return tiles;
}

// Measuring

void TilingFloor::MeasureRoom(const SceneObject* floor) {
  const Vec3 size = ShownSize(floor);
  roomWidth = size.x;
  roomLength = size.z;
  tileScale = kOne;
}

// The arguments are the grid's steps, but the totals use tileWidth and tileLength, so those must
// be set before. Counts are rounded up: 5 / 0.6 is 8.33, which gives 9 columns.
void TilingFloor::CountTiles(float width, float length) {
  if (width <= 0 || length <= 0) ThrowLayoutError("tiles with an area");
  tileCountX = std::ceil(roomWidth / width);
  tileCountZ = std::ceil(roomLength / length);
  totalWidth = tileCountX * tileWidth;
  totalLength = tileCountZ * tileLength;
}

void TilingFloor::LogMeasures(std::string_view moreOfTheTile) {
  Log("房间的长宽：", roomWidth, " ", roomLength);
  Log("地砖的长宽：", tileWidth, " ", tileLength, moreOfTheTile);
  Log("需要铺设的地砖数量：", tileCountX, " ", tileCountZ);
  Log("地砖的总长宽：", totalWidth, " ", totalLength);
}

// Swaps the tile's sides, because it is laid with a quarter turn: 0.8 along x and 0.4 along z take
// up 0.4 of the room's width and 0.8 of its length.
void TilingFloor::CalculateRoomAndTile(const SceneObject* floor, const SceneObject* tile) {
  MeasureRoom(floor);
  const Vec3 size = tile->Need<engine::Renderer>()->WorldBounds().Size();
  tileWidth = size.z;
  tileLength = size.x;
  CountTiles(tileWidth, tileLength);
  LogMeasures();
}

// Needs the counts from CalculateRoomAndTile. They are rounded up, so tiles shrink: 9 columns of
// 0.6 in a room 5 wide become about 0.556 each. The scale is in the tile's own axes, so its x
// follows the room's length.
void TilingFloor::TileScale() {
  tileScale = kOne;
  if (totalWidth == roomWidth) return;
  tileScale = {roomLength / (tileCountZ * tileLength), 1, roomWidth / (tileCountX * tileWidth)};
  tileWidth *= tileScale.z;
  tileLength *= tileScale.x;
}

// For planks at 45 degrees, whose length is along their z. Returns a plank's thickness.
float TilingFloor::FitSlantedTiles(const SceneObject* floor, const SceneObject* tile) {
  MeasureRoom(floor);
  const Vec3 size = ShownSize(tile);
  // The plank's ends are slanted, so its long edges are shorter than its bounds by its own width.
  // A plank 1 long and 0.2 wide spans 0.8 / 1.414, about 0.566, across the room, and its ends take
  // 0.283 along it.
  tileWidth = (size.z - size.x) / kRootOfTwo;
  tileLength = size.x * kRootOfTwo;
  if (tileWidth <= 0 || tileLength <= 0)
    ThrowLayoutError("planks that are longer than wide for a slanted floor");
  // Rounds to the nearest count, so planks may grow as well as shrink: 5 / 0.566 is about 8.84,
  // which gives 9 columns and a fit of 0.982.
  tileCountX = std::max(static_cast<float>(std::nearbyint(double{roomWidth} / tileWidth)), 1.f);
  totalWidth = tileCountX * tileWidth;
  // One factor serves both axes, because different ones would change the 45 degree angles of the
  // ends.
  const float fit = roomWidth / totalWidth;
  // A slanted plank climbs by tileWidth along z across its column, so the rows only need to cover
  // the rest of the length.
  tileCountZ = std::ceil((roomLength - tileWidth) / (fit * tileLength));
  totalLength = tileCountZ * tileLength;
  tileScale = {fit, 1, fit};
  tileWidth *= fit;
  tileLength *= fit;
  LogMeasures(Concat(" 高 ", size.y, "  ", tileLength * tileCountZ - roomLength / 2));
  return size.y;
}

// Relative to the room's centre. Fractions shift a tile within the grid: in a room 4 wide with
// tiles 1 wide, column 0 is at -1.5 and column 0.5 at -1.
Vec3 TilingFloor::CellCentre(float column, float row) {
  return {tileWidth / 2 + column * tileWidth - roomWidth / 2, 0,
          tileLength / 2 + row * tileLength - roomLength / 2};
}

// Laying

SceneObject* TilingFloor::InstantiateTile(const SceneObject* tile, SceneObject* tileParent, Vec3 pos,
                                          Vec3 angle, Vec3 scale) {
  SceneObject* copy = Copy(tile, tileParent);
  // This replaces the template's own scale, so the measured sizes hold only for templates whose
  // root has a scale of one.
  copy->SetLocalScale(scale);
  copy->SetLocalPosition(pos);
  copy->SetLocalEuler(angle);
  return copy;
}

SceneObject* TilingFloor::InstantiateBreakedTile(const SceneObject* tile, SceneObject* parent) {
  return InstantiateTile(tile, parent, kZero, kZero, kOne);
}

TilingFloor::Tiles TilingFloor::TilingGridTile(const SceneObject* floor, const SceneObject* tile,
                                               SceneObject* tileParent, bool isRandomRotate,
                                               Broken breakedTiles) {
  CalculateRoomAndTile(floor, tile);
  TileScale();
  Tiles tiles;
  for (int column = 0; column < tileCountX; ++column) {
    for (int row = 0; row < tileCountZ; ++row) {
      SceneObject* laid =
          InstantiateTile(tile, tileParent, CellCentre(column, row), TileTurn(isRandomRotate), tileScale);
      laid->name = Concat("Tile_", tiles.size());
      AddBroken(tiles.emplace_back(laid), breakedTiles);
    }
  }
  return tiles;
}

TilingFloor::Tiles TilingFloor::TilingStripTile(const SceneObject* floor, const SceneObject* tile,
                                                SceneObject* tileParent, int offset, bool isRandomRotate,
                                                Broken breakedTiles) {
  CalculateRoomAndTile(floor, tile);
  TileScale();
  Tiles tiles;
  const auto lay = [&](Vec3 place, Vec3 turn, Vec3 scale) {
    AddBroken(tiles.emplace_back(InstantiateTile(tile, tileParent, place, turn, scale)), breakedTiles);
  };
  for (int column = 0; column < tileCountX; ++column) {
    for (int row = 0; row < tileCountZ; ++row) {
      // The shift repeats after `offset` rows: with 5, rows 0 to 4 move by 0, 0.2, 0.4, 0.6 and
      // 0.8 of a tile, and row 5 by 0 again.
      const Vec3 place = CellCentre(column + static_cast<float>(row % offset) / offset, row);
      const float left = place.x - tileWidth / 2;
      const float rest = roomWidth / 2 - left, gap = left + roomWidth / 2;
      // A shifted row pushes its last tile past the wall, so that tile is narrowed to the rest. In
      // a room 4 wide with tiles 1 wide, a half shift puts its left edge at 1.5, so a piece 0.5
      // wide goes to 1.75. The hairline keeps unshifted tiles whole despite rounding.
      if (column == tileCountX - 1 && rest < tileWidth - kHairline) {
        lay({left + rest / 2, 0, place.z}, TileTurn(isRandomRotate),
            tileScale * Vec3(1, 1, rest / tileWidth));
        continue;
      }
      lay(place, TileTurn(isRandomRotate), tileScale);
      if (column == 0 && gap > kHairline) lay({left - gap / 2, 0, place.z}, kAcross, tileScale);
    }
  }
  return tiles;
}

TilingFloor::Tiles TilingFloor::TilingDiagonalTile(const SceneObject* floor, const SceneObject* tile,
                                                   SceneObject* tileParent) {
  MeasureRoom(floor);
  const Vec3 size = ShownSize(tile);
  tileWidth = size.z / kRootOfTwo;
  tileLength = size.x * kRootOfTwo;
  CountTiles(tileLength, tileLength);
  LogMeasures();

  Tiles tiles;
  const auto lay = [&](Vec3 place) {
    tiles.push_back(InstantiateTile(tile, tileParent, place, {0, 45, 0}, kOne));
  };
  const float inset = (tileWidth + tileLength) / 2;
  // For square tiles, tileWidth is half the diagonal and tileLength the whole. Each start lies
  // half a diagonal further along both axes and sends one line right and one forward, so no place
  // is taken twice: 3 halves right and 1 forward is reached only from start 1.
  for (int i = 0; i < CeilToInt(roomWidth / tileWidth); ++i) {
    const float shift = i * tileWidth;
    const Vec3 start{shift - roomWidth / 2 + inset, 0, shift - roomLength / 2 + inset};
    Log(FormatText("Start Pos {0}", start));
    lay(start);
    tileCountX = std::ceil((roomWidth - shift) / tileLength);
    for (int step = 1; step < tileCountX; ++step) lay(start + kRight * (step * tileLength));
    tileCountZ = std::ceil((roomLength - shift) / tileLength);
    for (int step = 1; step < tileCountZ; ++step) lay(start + kForward * (step * tileLength));
  }
  return tiles;
}

TilingFloor::Tiles TilingFloor::TilingFishboneTile(const SceneObject* floor, const SceneObject* tile,
                                                   SceneObject* tileParent, Broken breakedTiles) {
  const float thickness = FitSlantedTiles(floor, tile);
  Tiles tiles;
  for (int column = 0; column < tileCountX; ++column) {
    // Every other column lies upside down, which mirrors the slanted ends of its tiles.
    const bool isTurnedOver = column % 2 == 1;
    for (int row = 0; row < tileCountZ; ++row) {
      // A plank that is turned over hangs below its origin, so it is raised by its thickness. Half
      // a tileWidth along z makes up for the slant, so that the lower end starts at its row.
      const Vec3 place = CellCentre(column, row) + Vec3(0, isTurnedOver ? thickness : 0, tileWidth / 2);
      const Vec3 turn = isTurnedOver ? Vec3(0, -45, 180) : Vec3(0, 45, 0);
      AddBroken(tiles.emplace_back(InstantiateTile(tile, tileParent, place, turn, tileScale)), breakedTiles);
    }
  }
  AddFishboneEnds(tiles, tile, tileParent, breakedTiles);
  return tiles;
}

void TilingFloor::AddFishboneEnds(Tiles& tiles, const SceneObject* tile, SceneObject* tileParent,
                                  Broken breakedTiles) {
  SceneObject* triangle = ShapeLike(GlobalData::tile_triangle, tile);
  SceneObject* shattered = nullptr;
  if (!breakedTiles.empty()) {
    SceneObject* whole = ShapeLike(GlobalData::breaked_tile_triangle, breakedTiles.front());
    shattered = ShatteredCopy(whole, Random::Range(kFragments, kMaxEndFragments + 1));
    DestroyNow(whole);
  }

  const float fit = tileWidth / ShownSize(triangle).z;
  const auto lay = [&](float x, float z, float yaw) {
    tiles.push_back(InstantiateTile(triangle, tileParent, {x, 0, z}, kUp * yaw, {fit, 1, fit}));
    if (shattered) InstantiateBreakedTile(shattered, tiles.back());
  };
  // The slant adds one tileWidth to the rows' length. With a room 4 long, tileWidth 0.5 and
  // tileLength 0.25, there are 14 rows, and the back is at -2 + 0.5 + 3.5, the room's edge.
  const float front = -roomLength / 2, back = front + tileWidth + tileLength * tileCountZ;
  for (int column = 0; column < tileCountX; ++column) {
    const float left = column * tileWidth - roomWidth / 2, right = left + tileWidth;
    const bool isEven = column % 2 == 0;
    // Each triangle goes to the right angle of its gap. Even columns climb to the right, so their
    // gap is on the right in front and on the left at the back; odd columns mirror this.
    lay(isEven ? right : left, front, isEven ? 90 : 180);
    lay(isEven ? left : right, back, isEven ? -90 : 0);
  }
  DestroyNow(shattered);
  DestroyNow(triangle);
}

TilingFloor::Tiles TilingFloor::TilingHerringboneTile(const SceneObject* floor, const SceneObject* tile,
                                                      SceneObject* tileParent) {
  FitSlantedTiles(floor, tile);
  SceneObject* triangle = ShapeLike(GlobalData::tile_triangle, tile);
  const float widthScale = tileWidth / ShownSize(triangle).z;
  Log(FormatText("tile_45 - {0}, tile_0 - {1} widthScale {2} tileScale {3}", ShownSize(triangle),
                 ShownSize(tile), widthScale, tileScale));

  Tiles tiles;
  for (int column = 0; column < tileCountX; ++column) {
    const bool isEven = column % 2 == 0;
    for (int row = 0; row < tileCountZ; ++row) {
      // Even columns lie half a row further along z than odd ones, and the first column is made of
      // triangles only.
      tiles.push_back(InstantiateTile(
          column == 0 ? triangle : tile, tileParent, CellCentre(column, row + (isEven ? 0.5f : 0)),
          {0, isEven ? 45 : -45, 0}, column == 0 ? Vec3(widthScale, 1, widthScale) : tileScale));
    }
  }
  DestroyNow(triangle);
  return tiles;
}

std::vector<Src_TileNew*> TilingFloor::TilingAllTile(const SceneObject* floor, const SceneObject* tile,
                                                     const SceneObject* tileLeft,
                                                     const SceneObject* tileRight, SceneObject* tileParent) {
  MeasureRoom(floor);
  tileWidth = ShownSize(tile).x;
  tileLength = ShownSize(tile).z;
  CountTiles(tileWidth, tileLength);
  const bool rowsFit = totalLength == roomLength;

  std::vector<Src_TileNew*> slots;
  for (int column = 0; column < tileCountX; ++column) {
    const bool isOdd = column % 2 == 1;
    // Odd columns start half a tile early. With tiles 1 long, a room 4 long gives them 5 slots
    // with a half at each end, beside 4 whole ones. In a room 4.5 long both kinds take 5 slots:
    // even columns end in a half and odd ones start with it.
    const int rows = ToInt(tileCountZ) + (isOdd && rowsFit);
    const bool endsInHalf = isOdd == rowsFit;
    for (int row = 0; row < rows; ++row) {
      const SceneObject* shape = isOdd && row == 0               ? tileRight
                                 : endsInHalf && row == rows - 1 ? tileLeft
                                                                 : tile;
      // Half tiles are placed at the centre of a whole cell, so their shapes must keep the whole
      // tile's origin.
      const Vec3 place = floor->Position() + CellCentre(column, row - (isOdd ? 0.5f : 0));
      slots.push_back(Copy(shape, tileParent, place)->GetOrAdd<Src_TileNew>());
    }
  }
  Log("tmpCounter= ", slots.size());
  return slots;
}
