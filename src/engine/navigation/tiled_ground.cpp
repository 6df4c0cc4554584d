#include "engine/navigation/tiled_ground.h"

#include <Recast.h>
#include <RecastAlloc.h>

#include "engine/debug/log.h"
#include "engine/parallel_for.h"
#include "engine/scene/per_run.h"

namespace engine::navigation {
namespace {

constexpr int kBorderCells = 3;
constexpr int kMaxTiles = 4096;
constexpr int kMergedRegionCells = 20;
constexpr float kOutlineErrorCells = 0.8f;  // with more, outlines would cut across the corners of obstacles
constexpr int kPolygonCorners = 6;
constexpr float kMinGroundNormalY = 0.7f;
constexpr size_t kGroundsKept = 2;  // the player's house and the current level

struct Kept {
  std::vector<glm::vec3> triangles;
  std::shared_ptr<TiledGround> ground;
};
PerRun<std::vector<Kept>> kept;  // the most recently used last

void MarkObstacle(rcContext& context, const Footprint& obstacle, rcCompactHeightfield& ground) {
  // Grows the outline by the walker's radius. Each corner becomes two points, to follow the circle.
  std::array<glm::vec3, 16> grown;
  int count = 0;
  const auto outward = [&](int edge) {
    const glm::vec2 along = obstacle.outline[(edge + 1) % obstacle.count] - obstacle.outline[edge];
    return glm::normalize(glm::vec2(along.y, -along.x));
  };
  for (int i = 0; i < obstacle.count; ++i) {
    const glm::vec2 before = outward((i + obstacle.count - 1) % obstacle.count), after = outward(i);
    const glm::vec2 middle = glm::normalize(before + after);
    for (const glm::vec2 side : {before, after}) {
      const glm::vec2 point =
          obstacle.outline[i] + (side + middle) * (kGrowth / (1 + glm::dot(side, middle)));
      grown[count++] = {point.x, 0, point.y};
    }
  }
  rcMarkConvexPolyArea(&context, &grown[0].x, count, obstacle.min.y - kWalkerHeight,
                       obstacle.max.y - kCarvingHeight, RC_NULL_AREA, ground);
}

// Whether the ground is just the top and bottom of one upright box: every point is a corner of the bounds.
bool IsOneSlab(std::span<const glm::vec3> ground, glm::vec3 min, glm::vec3 max) {
  constexpr size_t kCornersOfFourTriangles = 12;
  const auto isCorner = [&](glm::vec3 point) {
    return glm::length(glm::min(point - min, max - point)) < kSamePlace;
  };
  const auto isOnTop = [&](glm::vec3 point) { return max.y - point.y < kSamePlace; };
  return ground.size() == kCornersOfFourTriangles && std::ranges::all_of(ground, isCorner) &&
         std::ranges::count_if(ground, isOnTop) == kCornersOfFourTriangles / 2;
}

// Along a side of a slab, all tiles have the same cells except the first, the last, and the one before the
// last, whose border may reach past a narrow last tile. Returns the first tile with the same cells as `tile`.
int FirstAlike(int tile, int count) { return tile > 0 && tile < count - 2 ? 1 : tile; }

template <class T>
T* CopyOf(const T* items, int count) {
  T* copy = static_cast<T*>(rcAlloc(count * sizeof(T), RC_ALLOC_PERM));
  std::copy_n(items, count, copy);
  return copy;
}

// Copies a tile's cells, because several tiles share them, and cutting out obstacles changes them.
void CopyField(const rcCompactHeightfield& from, rcCompactHeightfield& to) {
  to.width = from.width;
  to.height = from.height;
  to.spanCount = from.spanCount;
  to.walkableHeight = from.walkableHeight;
  to.walkableClimb = from.walkableClimb;
  rcVcopy(to.bmin, from.bmin);
  rcVcopy(to.bmax, from.bmax);
  to.cs = from.cs;
  to.ch = from.ch;
  to.cells = CopyOf(from.cells, from.width * from.height);
  to.spans = CopyOf(from.spans, from.spanCount);
  to.areas = CopyOf(from.areas, from.spanCount);
}

}  // namespace

std::shared_ptr<TiledGround> TiledGround::Of(std::span<const glm::vec3> triangles) {
  const auto found = std::ranges::find_if(
      *kept, [&](const Kept& one) { return std::ranges::equal(one.triangles, triangles); });
  if (found != kept->end()) {
    std::rotate(found, found + 1, kept->end());
  } else {
    if (kept->size() == kGroundsKept) kept->erase(kept->begin());
    kept->push_back({{triangles.begin(), triangles.end()}, std::make_shared<TiledGround>(triangles)});
  }
  return kept->back().ground;
}

TiledGround::TiledGround(std::span<const glm::vec3> triangles) {
  std::vector<glm::vec3> ground;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const glm::vec3 normal = glm::cross(triangles[i + 1] - triangles[i], triangles[i + 2] - triangles[i]);
    if (std::abs(normal.y) > kMinGroundNormalY * glm::length(normal)) {
      ground.insert(ground.end(), triangles.begin() + i, triangles.begin() + i + 3);
    }
  }
  if (ground.empty()) return;

  min = max = ground[0];
  for (const glm::vec3 point : ground) {
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  const bool isSlab = IsOneSlab(ground, min, max);
  // The lowest cells start half a cell below a multiple of the cell height. So floors at round heights keep
  // their exact height, and walkers don't hover above them.
  min.y = (std::floor(min.y / kCellHeight) - 1.5f) * kCellHeight;
  max.y += 2 * kCellHeight;
  const glm::vec2 tiles = glm::ceil(OnGround(max - min) / kTileSize);
  if (tiles.x * tiles.y > kMaxTiles) {
    Error("NavSurface: ground of ", max.x - min.x, " x ", max.z - min.z, " is too large to walk on");
    return;
  }
  count = tiles;

  std::vector<size_t> models;
  for (int z = 0; z < count.y; ++z) {
    for (int x = 0; x < count.x; ++x) {
      const size_t own = tiles_.size();
      tiles_.push_back({isSlab ? size_t(FirstAlike(z, count.y) * count.x + FirstAlike(x, count.x)) : own});
      if (tiles_.back().model == own) models.push_back(own);
    }
  }
  ParallelFor(models.size(), [&](size_t i) { Voxelise(models[i], ground); });
  for (Tile& tile : tiles_) tile.field = tiles_[tile.model].field;
}

glm::vec2 TiledGround::CornerOf(size_t tile) const {
  return OnGround(min) + glm::vec2(PlaceOf(tile)) * kTileSize - kBorderCells * kCellSize;
}

void TiledGround::Voxelise(size_t tile, std::span<const glm::vec3> triangles) {
  constexpr int kCells = kTileCells + 2 * kBorderCells;
  const glm::vec2 corner = CornerOf(tile);
  const glm::vec3 low(corner.x, min.y, corner.y);
  const glm::vec3 high(corner.x + kCells * kCellSize, max.y, corner.y + kCells * kCellSize);
  const int stepCells = static_cast<int>(std::lround(kStepHeight / kCellHeight));
  const int heightCells = static_cast<int>(std::lround(kWalkerHeight / kCellHeight));

  rcContext context(false);
  rcHeightfield field;
  rcCreateHeightfield(&context, field, kCells, kCells, &low.x, &high.x, kCellSize, kCellHeight);
  for (size_t i = 0; i < triangles.size(); i += 3) {
    rcRasterizeTriangle(&context, &triangles[i].x, &triangles[i + 1].x, &triangles[i + 2].x, RC_WALKABLE_AREA,
                        field, stepCells);
  }
  // Where two floors are less than a walker's height apart, only the upper one is walkable.
  rcFilterWalkableLowHeightSpans(&context, heightCells, field);
  if (rcGetHeightFieldSpanCount(&context, field) == 0) return;

  const auto compact = std::make_shared<rcCompactHeightfield>();
  rcBuildCompactHeightfield(&context, heightCells, stepCells, field, *compact);
  compact->bmin[1] -= kCellHeight / 2;  // the field rounds each floor up by half a cell
  tiles_[tile].field = compact;
}

TiledGround::TileRange TiledGround::TilesUnder(const Footprint& obstacle) const {
  constexpr float kReach = 1.5f * kGrowth + kBorderCells * kCellSize;
  const glm::vec2 end = count;
  const glm::vec2 first = glm::floor((OnGround(obstacle.min - min) - kReach) / kTileSize);
  const glm::vec2 last = glm::floor((OnGround(obstacle.max - min) + kReach) / kTileSize);
  return {glm::clamp(first, glm::vec2(0), end), glm::clamp(last, glm::vec2(-1), end - 1.0f)};
}

void TiledGround::Carve(std::span<Order> orders, std::span<const Footprint> obstacles, bool remember) {
  std::vector<Order*> fresh;
  for (Order& order : orders) {
    Tile& tile = tiles_[order.tile];
    if (tile.remembered && tile.remembered->signature == order.signature) {
      order.polygons = tile.remembered->polygons;
    } else if (order.signature != 0) {
      fresh.push_back(&order);
    } else if (std::optional<Polygons>& bare = tiles_[tile.model].bare; !bare) {
      bare.emplace();  // the other tiles with the same cells will share the polygons of this order
      fresh.push_back(&order);
    }
  }
  ParallelFor(fresh.size(), [&](size_t i) { fresh[i]->polygons = PolygonsOf(fresh[i]->tile, obstacles); });

  for (const Order* order : fresh) {
    if (order->signature == 0) tiles_[tiles_[order->tile].model].bare = order->polygons;
  }
  for (Order& order : orders) {
    Tile& tile = tiles_[order.tile];
    if (order.signature == 0) order.polygons = *tiles_[tile.model].bare;
    if (remember) tile.remembered = order;
  }
}

TiledGround::Polygons TiledGround::PolygonsOf(size_t tile, std::span<const Footprint> obstacles) const {
  rcContext context(false);
  rcCompactHeightfield ground;
  CopyField(*tiles_[tile].field, ground);
  ground.bmin[0] = CornerOf(tile).x;
  ground.bmin[2] = CornerOf(tile).y;
  const glm::ivec2 at = PlaceOf(tile);
  for (const Footprint& obstacle : obstacles) {
    const auto [first, last] = TilesUnder(obstacle);
    const bool near = at.x >= first.x && at.x <= last.x && at.y >= first.y && at.y <= last.y;
    if (near && obstacle.count > 0) MarkObstacle(context, obstacle, ground);
  }

  rcContourSet contours;
  const auto polygons = std::make_shared<rcPolyMesh>();
  const bool any = rcBuildRegionsMonotone(&context, ground, kBorderCells, 0, kMergedRegionCells) &&
                   rcBuildContours(&context, ground, kOutlineErrorCells, 0, contours) &&
                   contours.nconts > 0 && rcBuildPolyMesh(&context, contours, kPolygonCorners, *polygons) &&
                   polygons->npolys > 0;
  if (!any) return nullptr;
  std::fill_n(polygons->flags, polygons->npolys, kWalkable);
  return polygons;
}

}  // namespace engine::navigation
