/*
 * Keeps a Detour mesh of the walkable ground in step with the obstacles and finds points and paths
 * on it. Carve compares what the tiles were built with to what they need now, has stale ones cut
 * anew, swaps them in and then labels the connected islands. The queries go through NearestSpot to
 * get from a free position to a polygon, and FindPath compares island labels to tell in advance
 * whether the target can be reached. The labels fit the mesh only until a tile changes, so
 * LabelIslands has to follow the replacements.
 */
#include "engine/navigation/nav_mesh.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <bit>

#include "engine/debug/log.h"
#include "engine/navigation/tiled_ground.h"

namespace engine::navigation {
namespace {

// Detour's 32-bit references also hold a salt of at least 10 bits, which leaves 22.
constexpr int kPolygonIdBits = 22;      // shared by the tile number and the polygon number
constexpr float kMinIslandArea = 0.5f;  // square metres; smaller patches of ground aren't walkable
constexpr int kSearchNodes = 4096;
constexpr int kMaxPathPolygons = 1024;
constexpr int kMaxCorners = 256;
constexpr int kMaxStridePolygons = 16;
constexpr float kFirstReach = 0.3f;

// Adds up the triangles of a fan. dtTriArea2D ignores height and gives twice the area, with a sign
// that depends on the winding.
float AreaOf(const dtMeshTile& tile, const dtPoly& polygon) {
  float twice = 0;
  for (int i = 2; i < polygon.vertCount; ++i) {
    twice += dtTriArea2D(&tile.verts[polygon.verts[0] * 3], &tile.verts[polygon.verts[i - 1] * 3],
                         &tile.verts[polygon.verts[i] * 3]);
  }
  return std::abs(twice) / 2;
}

// Lets a lambda receive the polygons that Detour hands over in batches.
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

NavMesh::NavMesh(std::span<const glm::vec3> triangles)
    : ground_(TiledGround::Of(triangles)),
      min_(ground_->min),
      max_(ground_->max),
      tiles_(ground_->count.x * ground_->count.y) {
  // Without tiles `mesh_` stays null. Carve then has nothing to do and the queries find nothing.
  if (tiles_.empty()) return;
  dtNavMeshParams params{.orig = {min_.x, min_.y, min_.z}, .tileWidth = kTileSize, .tileHeight = kTileSize};
  params.maxTiles = static_cast<int>(std::bit_ceil(tiles_.size()));
  // Detour splits the bits between both numbers, so more tiles leave fewer polygons for each. 20
  // tiles round up to 32 and get the full 4096, while 2048 tiles get 2048.
  params.maxPolys = std::min((1 << kPolygonIdBits) / params.maxTiles, 4096);
  mesh_ = std::make_unique<dtNavMesh>();
  mesh_->init(&params);
  query_ = std::make_unique<dtNavMeshQuery>();
  query_->init(mesh_.get(), kSearchNodes);
}

// Defined here because the header only declares the Detour types, and unique_ptr needs them
// complete to delete them.
NavMesh::~NavMesh() = default;

bool NavMesh::Carve(std::span<const Footprint> obstacles, int tileLimit) {
  if (!mesh_) return true;
  // Sums the signatures of the obstacles over each tile. A sum doesn't depend on the order of the
  // obstacles, and overflow simply wraps around.
  for (Tile& tile : tiles_) tile.wanted = 0;
  for (const Footprint& obstacle : obstacles) {
    const auto [first, last] = ground_->TilesUnder(obstacle);
    for (int z = first.y; z <= last.y; ++z) {
      for (int x = first.x; x <= last.x; ++x) tiles_[z * ground_->count.x + x].wanted += obstacle.signature;
    }
  }

  std::vector<TiledGround::Order> orders;
  bool done = true;
  const size_t first = nextTile_;
  for (size_t passed = 0; passed < tiles_.size(); ++passed) {
    const size_t index = (first + passed) % tiles_.size();
    Tile& tile = tiles_[index];
    // `builtWith` is empty at first and so differs even from a sum of 0, which gets tiles without
    // obstacles built once.
    if (!ground_->HasGround(index) || tile.builtWith == tile.wanted) continue;
    // Checked only when another stale tile turns up. With a limit of 4, four stale tiles count as
    // done, and a fifth becomes the start of the next call.
    if (std::ssize(orders) == tileLimit) {
      nextTile_ = index;
      done = false;
      break;
    }
    orders.push_back({index, tile.wanted});
    tile.builtWith = tile.wanted;
  }
  if (orders.empty()) return done;

  // Remembers the polygons of the first call, because the next scene on this ground starts with the same
  // obstacles.
  const bool isFirst = islands_.empty();
  ground_->Carve(orders, obstacles, isFirst);
  for (const TiledGround::Order& order : orders)
    ReplaceTile(ground_->PlaceOf(order.tile), order.polygons.get());
  // Has to wait for the last replacement, since one changed tile can join or split islands that
  // reach across many others.
  LabelIslands();
  return done;
}

void NavMesh::ReplaceTile(glm::ivec2 at, const rcPolyMesh* made) {
  // Detour accepts no tile at a position that is still taken, so the old one goes first. If `made`
  // is null, the position stays empty.
  if (const dtTileRef old = mesh_->getTileRefAt(at.x, at.y, 0)) mesh_->removeTile(old, nullptr, nullptr);
  if (!made) return;
  const rcPolyMesh& polygons = *made;
  const glm::vec2 corner = OnGround(min_) + glm::vec2(at) * kTileSize;
  // Detour counts the vertices in cells from this corner, so x and z have to be the tile's own.
  // Only the heights come from the polygons.
  const glm::vec3 low(corner.x, polygons.bmin[1], corner.y);
  const glm::vec3 high(corner.x + kTileSize, polygons.bmax[1], corner.y + kTileSize);

  // The fields that aren't set stay zero: there is no detail mesh, so heights come from the
  // polygons themselves, and there are no off-mesh links.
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
  if (!dtCreateNavMeshData(&params, &data, &size) ||
      dtStatusFailed(mesh_->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) {
    // The mesh owns the data only once addTile succeeds. Until then it has to be freed here, and
    // it is still null if creating it failed.
    dtFree(data);
    Error("NavSurface: the ground at x ", params.bmin[0], ", z ", params.bmin[2], " could not be built");
  }
}

// Turns a polygon reference into an index into `islands_`. If the tiles have 3, 0 and 5 polygons,
// `firstSlots_` is 0, 3, 3, 8, and polygon 2 of the last tile gets 5.
size_t NavMesh::SlotOf(uint32_t polygon) const {
  return firstSlots_[mesh_->decodePolyIdTile(polygon)] + mesh_->decodePolyIdPoly(polygon);
}

// Flood-fills the mesh along Detour's links, starting from each polygon in turn. Label 0 means not
// reached yet. A seed that already has a label leaves `flood_` empty and merely uses up a number,
// so labels have gaps and can only be compared for equality.
void NavMesh::LabelIslands() {
  const dtNavMesh& mesh = *mesh_;
  const auto polygonsOf = [&](int tile) {
    // Tile slots that aren't in use have no header.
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
      ++island;
      flood_.clear();
      reach(mesh.getPolyRefBase(mesh.getTile(seedTile)) | seed);
      float area = 0;
      // Goes by index because `reach` appends to `flood_` during the loop, which could invalidate
      // iterators.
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
        // The default query filter skips polygons without flags, so the searches below don't see
        // small patches. The flag is set again for large islands, because a patch can grow when an
        // obstacle beside it goes away.
        mesh_->setPolyFlags(polygon, area < kMinIslandArea ? 0 : kWalkable);
      }
    }
  }
}

// Searches a small box first and then larger ones, because a search visits every tile position in its box.
template <class Accept>
std::optional<NavMesh::Spot> NavMesh::NearestSpot(glm::vec3 point, Accept accept) const {
  if (!mesh_ || !IsFinite(point)) return {};
  std::optional<Spot> best;
  float bestDistance = INFINITY;
  PolygonVisitor visitor([&](dtPolyRef polygon) {
    Spot spot{polygon};
    query_->closestPointOnPoly(polygon, &point.x, &spot.point.x, nullptr);
    const float distance = glm::distance(point, spot.point);
    // Checks the distance first, so that `accept`, which may go through all obstacles, runs only
    // for spots that would win.
    if (distance < bestDistance && accept(spot)) {
      best = spot;
      bestDistance = distance;
    }
  });

  const dtQueryFilter filter;
  glm::vec3 centre = glm::clamp(point, min_, max_);
  // Everything outside the searched box is at least hypot(minDistance, reach) away from `point`, so the
  // search ends when it has found something nearer.
  const float minDistance = glm::distance(point, centre);
  // Together with the half height below, this makes the box cover all heights of the ground, so
  // only x and z limit the search.
  centre.y = (min_.y + max_.y) / 2;
  const float size = std::max(max_.x - min_.x, max_.z - min_.z);
  // On ground 10 wide, the reach goes 0.3, 1.2, 4.8, 10. The last box covers the whole ground from
  // wherever its centre is, so the loop ends even if nothing was accepted.
  for (float reach = kFirstReach;; reach = std::min(reach * 4, size)) {
    const glm::vec3 half(reach, max_.y - min_.y, reach);
    query_->queryPolygons(&centre.x, &half.x, &filter, &visitor);
    if (reach >= size || bestDistance <= std::hypot(minDistance, reach)) return best;
  }
}

std::optional<glm::vec3> NavMesh::NearestPoint(glm::vec3 point) const {
  const std::optional<Spot> spot = NearestSpot(point, [](const Spot&) { return true; });
  return spot ? std::optional(spot->point) : std::nullopt;
}

// Returns the part of the move that the ground allows, in x and z only. It is measured from the
// nearest ground rather than from `from`, so the way back onto the mesh isn't included. Without
// ground it is zero.
glm::vec3 NavMesh::MoveAlongSurface(glm::vec3 from, glm::vec3 move) const {
  const std::optional<Spot> start = NearestSpot(from, [](const Spot&) { return true; });
  if (!start) return {};
  const glm::vec3 goal = start->point + move;
  const dtQueryFilter filter;
  std::array<dtPolyRef, kMaxStridePolygons> passed;
  int count = 0;
  glm::vec3 end = start->point;
  query_->moveAlongSurface(start->polygon, &start->point.x, &goal.x, &filter, &end.x, passed.data(), &count,
                           kMaxStridePolygons);
  return {end.x - start->point.x, 0, end.z - start->point.z};
}

// Where a path begins: the nearest ground that isn't behind an obstacle. If a walker is inside a sofa at an
// outer wall, the nearest ground of all may be outside the house.
std::optional<NavMesh::Spot> NavMesh::StartSpot(glm::vec3 from, std::span<const Footprint> obstacles) const {
  const auto inPlainReach = [&](const Spot& spot) {
    // Spots this close count as reached, whatever obstacles are around.
    if (glm::distance(OnGround(from), OnGround(spot.point)) < kSamePlace) return true;
    return std::ranges::none_of(obstacles, [&](const Footprint& obstacle) {
      // An obstacle that the walker stands in doesn't count, because any way out of it crosses it.
      return obstacle.BlocksAt(spot.point.y) && obstacle.IsCrossedBy(OnGround(from), OnGround(spot.point)) &&
             !obstacle.Contains(OnGround(from));
    });
  };
  // Tries the plain nearest spot first, which usually saves the checks of the second search. It is
  // also the fallback if no spot is in plain reach.
  const std::optional<Spot> nearest = NearestSpot(from, [](const Spot&) { return true; });
  if (!nearest || inPlainReach(*nearest)) return nearest;
  return NearestSpot(from, inPlainReach).value_or(*nearest);
}

void NavMesh::FindPath(glm::vec3 from, glm::vec3 to, std::span<const Footprint> obstacles,
                       NavPath& path) const {
  // Reset first, so that an early return leaves an empty path with status None instead of the
  // previous one.
  path.status = NavPathStatus::None;
  path.corners.clear();
  const std::optional<Spot> start = StartSpot(from, obstacles);
  std::optional<Spot> end = NearestSpot(to, [](const Spot&) { return true; });
  if (!start || !end) return;

  // If the target is out of reach, heads for the reachable ground nearest to it. Detour's own partial paths
  // end much farther away.
  const auto reachable = [&](const Spot& spot) {
    return islands_[SlotOf(spot.polygon)] == islands_[SlotOf(start->polygon)];
  };
  bool complete = reachable(*end);
  if (!complete) end = NearestSpot(to, reachable).value_or(*start);

  const dtQueryFilter filter;
  std::array<dtPolyRef, kMaxPathPolygons> polygons;
  int polygonCount = 0;
  query_->findPath(start->polygon, end->polygon, &start->point.x, &end->point.x, &filter, polygons.data(),
                   &polygonCount, kMaxPathPolygons);
  if (polygonCount == 0) return;
  // The search can also stop early, when it runs out of nodes or of room for polygons. The last
  // polygon then isn't the target's, and the path is only partial.
  complete = complete && polygons[polygonCount - 1] == end->polygon;

  std::array<glm::vec3, kMaxCorners> corners;
  int cornerCount = 0;
  // Pulls the path tight within the polygons, so corners remain only where it has to turn, besides
  // its two ends.
  query_->findStraightPath(&start->point.x, &end->point.x, polygons.data(), polygonCount, &corners[0].x,
                           nullptr, nullptr, &cornerCount, kMaxCorners);
  if (cornerCount == 0) return;

  // A walker off the mesh first walks back onto it, unless the target is right there and the walker isn't
  // inside an obstacle.
  const bool offMesh = glm::distance(OnGround(from), OnGround(start->point)) >= kSamePlace;
  const auto standsIn = [&](const Footprint& obstacle) {
    return obstacle.BlocksAt(start->point.y) && obstacle.Contains(OnGround(from));
  };
  // Detour merges equal points, so a single corner means that the path starts and ends at the same
  // spot.
  const bool arrived = cornerCount == 1 &&
                       glm::distance(OnGround(from), OnGround(start->point)) <= 1.5f * kGrowth &&
                       std::ranges::none_of(obstacles, standsIn);
  if (offMesh && !arrived) path.corners.push_back(from);
  path.corners.insert(path.corners.end(), corners.begin(), corners.begin() + cornerCount);
  path.status = complete ? NavPathStatus::Complete : NavPathStatus::Partial;
}

}  // namespace engine::navigation
