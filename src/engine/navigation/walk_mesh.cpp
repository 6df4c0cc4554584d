/*
 * Turns ground triangles into a Detour mesh of square tiles, cuts obstacles out of it, and finds
 * spots and paths on it. The constructor only voxelises the ground with Recast, so queries find
 * nothing before the first Carve. Carve rebuilds the tiles whose obstacles have changed, then
 * LabelIslands numbers the connected parts. Queries rely on these numbers and on the polygon flags
 * set with them, so both must be renewed whenever tiles change. Tiles can share one field, which
 * is rewritten in place, so they must be built one at a time.
 */
#include "engine/navigation/walk_mesh.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <bit>

#include "engine/debug/log.h"

namespace engine::navigation {
namespace {

constexpr float kCellSize = 0.05f;  // coarser cells close the gaps between furniture
constexpr float kCellHeight = 0.025f;
constexpr int kTileCells = 48;
constexpr int kBorderCells = 3;
constexpr float kTileSize = kTileCells * kCellSize;
constexpr int kMostTiles = 4096;
// Detour packs tile, polygon and a reuse counter into 32 bits, and its init refuses to leave the
// counter fewer than 10.
constexpr int kPolygonIdBits = 22;  // shared by tile and polygon
constexpr int kMergedRegionCells = 20;
constexpr float kOutlineErrorCells = 0.8f;  // more lets borders cut the corners of obstacles
constexpr int kPolygonCorners = 6;

constexpr float kGrowth = kWalkerRadius + 0.04f;  // for the capsule's skin and the cells' rounding
constexpr float kLeastGroundNormalY = 0.7f;
constexpr float kLeastIslandArea = 0.5f;  // smaller pockets are no place to be sent to

constexpr unsigned short kWalkable = 1;
constexpr int kSearchNodes = 4096;
constexpr int kMostPathPolygons = 1024;
constexpr int kMostCorners = 256;
constexpr float kFirstReach = 0.3f;
constexpr float kSamePlace = 0.001f;

void MarkObstacle(rcContext& context, const Footprint& obstacle, rcCompactHeightfield& ground) {
  // Each corner becomes two points of the polygon around the walker's circle.
  std::array<glm::vec3, 16> grown;
  int count = 0;
  const auto outward = [&](int edge) {
    const glm::vec2 along = obstacle.outline[(edge + 1) % obstacle.count] - obstacle.outline[edge];
    // An edge along (1, 0) gives (0, -1), so the outline must keep its inside on the other side.
    // Neighbouring corners must differ, as a zero length can't be normalised.
    return glm::normalize(glm::vec2(along.y, -along.x));
  };
  for (int i = 0; i < obstacle.count; ++i) {
    const glm::vec2 before = outward((i + obstacle.count - 1) % obstacle.count), after = outward(i);
    const glm::vec2 middle = glm::normalize(before + after);
    for (const glm::vec2 side : {before, after}) {
      // Here the line moved out from this side meets the one moved out from the corner's middle.
      // For sides facing (1, 0) and (0, 1) and a growth of 0.24, the points are about (0.24, 0.10)
      // and (0.10, 0.24): 0.26 from the corner, where a sharp one would reach 0.34.
      const glm::vec2 point =
          obstacle.outline[i] + (side + middle) * (kGrowth / (1 + glm::dot(side, middle)));
      grown[count++] = {point.x, 0, point.y};
    }
  }
  // Only floors within this height range are cut. For a walker of height 2, a shelf with its
  // underside at 2.5 leaves a floor at 0 alone, because the range starts at 0.5.
  rcMarkConvexPolyArea(&context, &grown[0].x, count, obstacle.min.y - kWalkerHeight,
                       obstacle.max.y - kCarvingHeight, RC_NULL_AREA, ground);
}

float AreaOf(const dtMeshTile& tile, const dtPoly& polygon) {
  float twice = 0;
  for (int i = 2; i < polygon.vertCount; ++i) {
    // Triangles around corner 0, seen from above, each counted twice: a unit square gives 1 + 1,
    // halved below to 1. The sign depends on the winding, hence the abs.
    twice += dtTriArea2D(&tile.verts[polygon.verts[0] * 3], &tile.verts[polygon.verts[i - 1] * 3],
                         &tile.verts[polygon.verts[i] * 3]);
  }
  return std::abs(twice) / 2;
}

// The top and the bottom of one box along the axes: every corner is one of the bounds'.
bool IsOneSlab(std::span<const glm::vec3> ground, glm::vec3 min, glm::vec3 max) {
  // The box's upright sides have already been dropped by their normals. That leaves two triangles
  // on top and two below, 12 points with 6 of them on top.
  constexpr size_t kCornersOfFourTriangles = 12;
  const auto isCorner = [&](glm::vec3 point) {
    return glm::length(glm::min(point - min, max - point)) < kSamePlace;
  };
  const auto isOnTop = [&](glm::vec3 point) { return max.y - point.y < kSamePlace; };
  return ground.size() == kCornersOfFourTriangles && std::ranges::all_of(ground, isCorner) &&
         std::ranges::count_if(ground, isOnTop) == kCornersOfFourTriangles / 2;
}

template <class Visit>
class PolygonVisitor : public dtPolyQuery {
 public:
  explicit PolygonVisitor(Visit visit) : visit_(visit) {}
  void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
    for (int i = 0; i < count; ++i) visit_(polygons[i]);
  }

 private:
  Visit visit_;
};

}  // namespace

WalkMesh::WalkMesh(std::span<const glm::vec3> triangles) {
  std::vector<glm::vec3> ground;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const glm::vec3 normal = glm::cross(triangles[i + 1] - triangles[i], triangles[i + 2] - triangles[i]);
    // Keeps slopes up to about 45 degrees, facing up or down. Comparing with the length avoids a
    // division, and triangles without area drop out because 0 > 0 is false.
    if (std::abs(normal.y) > kLeastGroundNormalY * glm::length(normal)) {
      ground.insert(ground.end(), triangles.begin() + i, triangles.begin() + i + 3);
    }
  }
  // Without a mesh, Carve reports that it is done and searches come back empty.
  if (ground.empty()) return;

  min_ = max_ = ground[0];
  for (const glm::vec3 point : ground) {
    min_ = glm::min(min_, point);
    max_ = glm::max(max_, point);
  }
  // This must come before the bounds are widened, since it compares points with the exact ones.
  const bool isSlab = IsOneSlab(ground, min_, max_);
  // Half a cell below a whole one: floors at round heights then come out exactly, and nobody hovers.
  min_.y = (std::floor(min_.y / kCellHeight) - 1.5f) * kCellHeight;
  max_.y += 2 * kCellHeight;
  // A started tile counts as a whole one: ground of 10 x 5 needs 5 x 3 tiles of 2.4. The product
  // is compared as a float, so huge ground can't overflow an int.
  const glm::vec2 tiles = glm::ceil(OnGround(max_ - min_) / kTileSize);
  if (tiles.x * tiles.y > kMostTiles) {
    Error("NavSurface: ground of ", max_.x - min_.x, " x ", max_.z - min_.z, " is too large to walk on");
    return;
  }
  tileCount_ = tiles;
  tiles_.resize(tileCount_.x * tileCount_.y);

  dtNavMeshParams params{.orig = {min_.x, min_.y, min_.z}, .tileWidth = kTileSize, .tileHeight = kTileSize};
  // Tile numbers take whole bits, so the count is rounded up to a power of two. 100 tiles become
  // 128 with up to 4096 polygons each; 4096 tiles leave 1024 each.
  params.maxTiles = static_cast<int>(std::bit_ceil(tiles_.size()));
  params.maxPolys = std::min((1 << kPolygonIdBits) / params.maxTiles, 4096);
  mesh_ = std::make_unique<dtNavMesh>();
  mesh_->init(&params);
  query_ = std::make_unique<dtNavMeshQuery>();
  query_->init(mesh_.get(), kSearchNodes);

  for (int z = 0; z < tileCount_.y; ++z) {
    for (int x = 0; x < tileCount_.x; ++x) {
      // The last tile may be narrower than the border of the one before it.
      const bool isPlain = isSlab && x > 0 && z > 0 && x < tileCount_.x - 2 && z < tileCount_.y - 2;
      // In a row of 6 tiles, 1 to 3 are plain. The first of them is voxelised, and the others copy
      // it.
      if (isPlain && plainTile_) {
        TileAt({x, z}) = *plainTile_;
        continue;
      }
      LayGround({x, z}, ground);
      // Points into tiles_, which must not be resized from here on.
      if (isPlain) plainTile_ = &TileAt({x, z});
    }
  }
}

WalkMesh::~WalkMesh() = default;

void WalkMesh::LayGround(glm::ivec2 at, std::span<const glm::vec3> triangles) {
  constexpr int kCells = kTileCells + 2 * kBorderCells;
  // The field starts three cells before the tile, so that neighbours see the same cells along
  // their seam and their outlines meet.
  const glm::vec2 corner = OnGround(min_) + glm::vec2(at) * kTileSize - kBorderCells * kCellSize;
  const glm::vec3 low(corner.x, min_.y, corner.y);
  const glm::vec3 high(corner.x + kCells * kCellSize, max_.y, corner.y + kCells * kCellSize);
  const int stepCells = static_cast<int>(std::lround(kStepHeight / kCellHeight));
  const int heightCells = static_cast<int>(std::lround(kWalkerHeight / kCellHeight));

  rcContext context(false);
  rcHeightfield field;
  rcCreateHeightfield(&context, field, kCells, kCells, &low.x, &high.x, kCellSize, kCellHeight);
  for (size_t i = 0; i < triangles.size(); i += 3) {
    rcRasterizeTriangle(&context, &triangles[i].x, &triangles[i + 1].x, &triangles[i + 2].x, RC_WALKABLE_AREA,
                        field, stepCells);
  }
  // Of floors that lie on each other only the upper one counts.
  rcFilterWalkableLowHeightSpans(&context, heightCells, field);
  // The tile's ground stays null, and Carve skips it.
  if (rcGetHeightFieldSpanCount(&context, field) == 0) return;

  Tile& tile = TileAt(at);
  tile.ground = std::make_shared<rcCompactHeightfield>();
  // A floor at 0 lies 1.5 cells above min_.y, which is -0.0375. It is rounded up to cell 2, at
  // 0.0125, and taking off half a cell brings it back to 0.
  rcBuildCompactHeightfield(&context, heightCells, stepCells, field, *tile.ground);
  // The field rounds each floor up by half a cell.
  tile.ground->bmin[1] -= kCellHeight / 2;
  // Carving overwrites the areas, so PolygonsOf needs this copy to start afresh.
  tile.bareAreas.assign(tile.ground->areas, tile.ground->areas + tile.ground->spanCount);
}

WalkMesh::TileRange WalkMesh::TilesUnder(const Footprint& obstacle) const {
  // However sharp a corner is, its grown points lie at most 1.42 times kGrowth away. The border is
  // added because an obstacle there also shapes the tile's outlines.
  constexpr float kReach = 1.5f * kGrowth + kBorderCells * kCellSize;
  const glm::vec2 count = tileCount_;
  const glm::vec2 first = glm::floor((OnGround(obstacle.min - min_) - kReach) / kTileSize);
  const glm::vec2 last = glm::floor((OnGround(obstacle.max - min_) + kReach) / kTileSize);
  // Beside the ground the range comes out empty. With 5 tiles, an obstacle far to the left gives 0
  // to -1, one far to the right 5 to 4.
  return {glm::clamp(first, glm::vec2(0), count), glm::clamp(last, glm::vec2(-1), count - 1.0f)};
}

bool WalkMesh::Carve(std::span<const Footprint> obstacles, int tileLimit) {
  if (!mesh_) return true;
  for (Tile& tile : tiles_) tile.wanted = 0;
  for (const Footprint& obstacle : obstacles) {
    const auto [first, last] = TilesUnder(obstacle);
    for (int z = first.y; z <= last.y; ++z) {
      // A sum doesn't depend on the order of the obstacles, so reordering them rebuilds nothing.
      for (int x = first.x; x <= last.x; ++x) TileAt({x, z}).wanted += obstacle.signature;
    }
  }

  int built = 0;
  bool done = true;
  // Starts where the last call stopped, so that steady changes in early tiles can't starve later
  // ones. With 10 changed tiles and a limit of 4, three calls return false, false and true.
  for (size_t left = tiles_.size(); left > 0; --left, nextTile_ = (nextTile_ + 1) % tiles_.size()) {
    Tile& tile = tiles_[nextTile_];
    if (!tile.ground || tile.builtWith == tile.wanted) continue;
    if (built == tileLimit) {
      done = false;
      break;
    }
    const int index = static_cast<int>(nextTile_);
    BuildTile({index % tileCount_.x, index / tileCount_.x}, obstacles);
    // Also recorded if nothing walkable is left, so the tile isn't tried again until its obstacles
    // change.
    tile.builtWith = tile.wanted;
    ++built;
  }
  // Labelling walks the whole mesh, so it is done once per call and not per tile.
  if (built > 0) LabelIslands();
  return done;
}

// In cells from the tile's own corner. None where nothing is left to walk on.
std::shared_ptr<rcPolyMesh> WalkMesh::PolygonsOf(glm::ivec2 at, std::span<const Footprint> obstacles) {
  // Plain tiles without obstacles can share one result, because BuildTile takes only heights from
  // its bounds and works out x and z itself.
  const bool isPlain = plainTile_ && TileAt(at).ground == plainTile_->ground && TileAt(at).wanted == 0;
  if (isPlain && plainPolygons_) return plainPolygons_;

  rcContext context(false);
  rcCompactHeightfield& ground = *TileAt(at).ground;
  const glm::vec2 corner = OnGround(min_) + glm::vec2(at) * kTileSize - kBorderCells * kCellSize;
  ground.bmin[0] = corner.x;  // it may be shared
  ground.bmin[2] = corner.y;
  // Undoes the marks of the previous obstacles, which may even come from another tile with the
  // same field.
  std::ranges::copy(TileAt(at).bareAreas, ground.areas);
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
  // The default query filter passes only polygons with a flag, and Recast leaves the flags at
  // zero.
  std::fill_n(polygons->flags, polygons->npolys, kWalkable);
  if (isPlain) plainPolygons_ = polygons;
  return polygons;
}

void WalkMesh::BuildTile(glm::ivec2 at, std::span<const Footprint> obstacles) {
  // Detour refuses a second tile in the same place. Removing first also clears a tile that ends up
  // with no polygons.
  if (const dtTileRef old = mesh_->getTileRefAt(at.x, at.y, 0)) mesh_->removeTile(old, nullptr, nullptr);
  const std::shared_ptr<const rcPolyMesh> made = PolygonsOf(at, obstacles);
  if (!made) return;
  const rcPolyMesh& polygons = *made;
  const glm::vec2 corner = OnGround(min_) + glm::vec2(at) * kTileSize;
  const glm::vec3 low(corner.x, polygons.bmin[1], corner.y);
  const glm::vec3 high(corner.x + kTileSize, polygons.bmax[1], corner.y + kTileSize);

  dtNavMeshCreateParams params{};
  params.verts = polygons.verts;
  params.vertCount = polygons.nverts;
  params.polys = polygons.polys;
  params.polyFlags = polygons.flags;
  params.polyAreas = polygons.areas;
  params.polyCount = polygons.npolys;
  params.nvp = polygons.nvp;
  params.tileX = at.x;
  params.tileY = at.y;
  rcVcopy(params.bmin, &low.x);
  rcVcopy(params.bmax, &high.x);
  params.walkableHeight = kWalkerHeight;
  params.walkableRadius = kWalkerRadius;
  params.walkableClimb = kStepHeight;
  params.cs = kCellSize;
  params.ch = kCellHeight;

  unsigned char* data = nullptr;
  int size = 0;
  // The mesh owns the data only once addTile succeeds; until then it has to be freed here.
  if (!dtCreateNavMeshData(&params, &data, &size) ||
      dtStatusFailed(mesh_->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
    dtFree(data);
    Error("NavSurface: the ground at x ", params.bmin[0], ", z ", params.bmin[2], " could not be built");
  }
}

size_t WalkMesh::SlotOf(uint32_t polygon) const {
  // If the tiles have 3, 0 and 5 polygons, their first slots are 0, 3 and 3, so polygon 2 of the
  // last tile has slot 5. Slots hold only until tiles change.
  return firstSlots_[mesh_->decodePolyIdTile(polygon)] + mesh_->decodePolyIdPoly(polygon);
}

void WalkMesh::LabelIslands() {
  const dtNavMesh& mesh = *mesh_;
  const auto polygonsOf = [&](int tile) {
    const dtMeshHeader* header = mesh.getTile(tile)->header;
    return header ? header->polyCount : 0;
  };
  firstSlots_.assign(1, 0);
  for (int tile = 0; tile < mesh.getMaxTiles(); ++tile) {
    firstSlots_.push_back(firstSlots_.back() + polygonsOf(tile));
  }
  islands_.assign(firstSlots_.back(), 0);

  int island = 0;
  const auto reach = [&](dtPolyRef polygon) {
    if (int& label = islands_[SlotOf(polygon)]; label == 0) {
      label = island;
      flood_.push_back(polygon);
    }
  };
  for (int seedTile = 0; seedTile < mesh.getMaxTiles(); ++seedTile) {
    for (int seed = 0; seed < polygonsOf(seedTile); ++seed) {
      // Counts up even if the seed already has a label. The flood is then empty, and the numbers
      // have gaps but stay distinct.
      ++island;
      flood_.clear();
      reach(mesh.getPolyRefBase(mesh.getTile(seedTile)) | seed);
      float area = 0;
      // Goes by index because reach appends to the list during the loop.
      for (size_t next = 0; next < flood_.size(); ++next) {
        const dtMeshTile* tile;
        const dtPoly* polygon;
        mesh.getTileAndPolyByRefUnsafe(flood_[next], &tile, &polygon);
        area += AreaOf(*tile, *polygon);
        for (unsigned link = polygon->firstLink; link != DT_NULL_LINK; link = tile->links[link].next) {
          reach(tile->links[link].ref);
        }
      }
      for (const dtPolyRef polygon : flood_) {
        // Without a flag, queries pass over the pocket. The flood follows links whatever the flags
        // are, so a pocket that has since joined a larger room becomes walkable again.
        mesh_->setPolyFlags(polygon, area < kLeastIslandArea ? 0 : kWalkable);
      }
    }
  }
}

// A huge box would visit every tile position in it, so the search begins small and grows.
template <class Accept>
std::optional<WalkMesh::Spot> WalkMesh::NearestSpot(glm::vec3 point, Accept accept) const {
  if (!mesh_ || !IsFinite(point)) return {};
  std::optional<Spot> best;
  float bestDistance = INFINITY;
  PolygonVisitor visitor([&](dtPolyRef polygon) {
    Spot spot{polygon};
    query_->closestPointOnPoly(polygon, &point.x, &spot.point.x, nullptr);
    const float distance = glm::distance(point, spot.point);
    // The distance comes first because accept may test every obstacle. As the best spot is kept
    // between rounds, farther polygons met again cost little.
    if (distance < bestDistance && accept(spot)) {
      best = spot;
      bestDistance = distance;
    }
  });

  const dtQueryFilter filter;
  glm::vec3 centre = glm::clamp(point, min_, max_);
  // No part of the surface is nearer than its bounds, and what lies aside only adds to that.
  const float leastDistance = glm::distance(point, centre);
  centre.y = (min_.y + max_.y) / 2;
  const float size = std::max(max_.x - min_.x, max_.z - min_.z);
  for (float reach = kFirstReach;; reach = std::min(reach * 4, size)) {
    // The box covers the full height from the start, so only its sides need to grow: 0.3, 1.2, 4.8
    // and so on up to the size of the ground.
    const glm::vec3 half(reach, max_.y - min_.y, reach);
    query_->queryPolygons(&centre.x, &half.x, &filter, &visitor);
    // Whatever the box missed is at least reach aside from the centre. For a point 0.4 outside the
    // bounds and a reach of 0.3, that makes 0.5, so a spot within 0.5 is final.
    if (reach >= size || bestDistance <= std::hypot(leastDistance, reach)) return best;
  }
}

std::optional<glm::vec3> WalkMesh::NearestPoint(glm::vec3 point) const {
  const std::optional<Spot> spot = NearestSpot(point, [](const Spot&) { return true; });
  return spot ? std::optional(spot->point) : std::nullopt;
}

// For somebody inside a sofa at an outer wall the nearest ground may lie outside the house.
std::optional<WalkMesh::Spot> WalkMesh::StartSpot(glm::vec3 from,
                                                  std::span<const Footprint> obstacles) const {
  const auto inPlainReach = [&](const Spot& spot) {
    if (glm::distance(OnGround(from), OnGround(spot.point)) < kSamePlace) return true;
    return std::ranges::none_of(obstacles, [&](const Footprint& obstacle) {
      // An obstacle around the walker himself doesn't count, since he has to cross its edge to get
      // out.
      return obstacle.BlocksAt(spot.point.y) && obstacle.IsCrossedBy(OnGround(from), OnGround(spot.point)) &&
             !obstacle.Contains(OnGround(from));
    });
  };
  const std::optional<Spot> nearest = NearestSpot(from, [](const Spot&) { return true; });
  if (!nearest || inPlainReach(*nearest)) return nearest;
  // The costlier search runs only if something stands in the way. If it finds nothing, the nearest
  // spot is still better than no start.
  return NearestSpot(from, inPlainReach).value_or(*nearest);
}

void WalkMesh::FindPath(glm::vec3 from, glm::vec3 to, std::span<const Footprint> obstacles,
                        NavPath& path) const {
  path.status = NavPathStatus::None;
  path.corners.clear();
  const std::optional<Spot> start = StartSpot(from, obstacles);
  std::optional<Spot> end = NearestSpot(to, [](const Spot&) { return true; });
  if (!start || !end) return;

  // The search's own partial paths end much farther from the target than they need to.
  const auto reachable = [&](const Spot& spot) {
    return islands_[SlotOf(spot.polygon)] == islands_[SlotOf(start->polygon)];
  };
  bool complete = reachable(*end);
  // Aims for the spot nearest to the target on the start's own island, so the search has an end it
  // can reach.
  if (!complete) end = NearestSpot(to, reachable).value_or(*start);

  const dtQueryFilter filter;
  std::array<dtPolyRef, kMostPathPolygons> polygons;
  int polygonCount = 0;
  query_->findPath(start->polygon, end->polygon, &start->point.x, &end->point.x, &filter, polygons.data(),
                   &polygonCount, kMostPathPolygons);
  if (polygonCount == 0) return;
  // The search can run out of nodes or array space and stop early. Its last polygon then isn't the
  // end's, and the path counts as partial.
  complete = complete && polygons[polygonCount - 1] == end->polygon;

  std::array<glm::vec3, kMostCorners> corners;
  int cornerCount = 0;
  query_->findStraightPath(&start->point.x, &end->point.x, polygons.data(), polygonCount, &corners[0].x,
                           nullptr, nullptr, &cornerCount, kMostCorners);
  if (cornerCount == 0) return;

  // For somebody off the mesh, corner 1 is the way back onto it. Where that is also the target he is as
  // near as he needs to be, unless he stands inside something.
  const bool offMesh = glm::distance(OnGround(from), OnGround(start->point)) >= kSamePlace;
  const auto standsIn = [&](const Footprint& obstacle) {
    return obstacle.BlocksAt(start->point.y) && obstacle.Contains(OnGround(from));
  };
  // A single corner means that start and end coincide. Somebody 0.3 off the mesh beside a table
  // has then arrived, but inside a sofa he gets his own position as corner 0 and walks out to
  // corner 1.
  const bool arrived = cornerCount == 1 &&
                       glm::distance(OnGround(from), OnGround(start->point)) <= 1.5f * kGrowth &&
                       std::ranges::none_of(obstacles, standsIn);
  if (offMesh && !arrived) path.corners.push_back(from);
  path.corners.insert(path.corners.end(), corners.begin(), corners.begin() + cornerCount);
  path.status = complete ? NavPathStatus::Complete : NavPathStatus::Partial;
}

}  // namespace engine::navigation
