#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/navigation/footprint.h"
#include "engine/navigation/nav_path.h"

class dtNavMesh;
class dtNavMeshQuery;
struct rcPolyMesh;

namespace engine::navigation {

class TiledGround;

// The walkable polygons of one surface, in tiles, so that adding or removing an obstacle only rebuilds the
// ground around it.
class NavMesh {
 public:
  // Takes the ground as triangles in the world, three points each. There are no polygons before `Carve`.
  explicit NavMesh(std::span<const glm::vec3> triangles);
  ~NavMesh();

  // Rebuilds up to `tileLimit` of the tiles whose obstacles have changed, and returns whether all are done.
  bool Carve(std::span<const Footprint> obstacles, int tileLimit);

  std::optional<glm::vec3> NearestPoint(glm::vec3 point) const;
  void FindPath(glm::vec3 from, glm::vec3 to, std::span<const Footprint> obstacles, NavPath& path) const;
  glm::vec3 MoveAlongSurface(glm::vec3 from, glm::vec3 move) const;

 private:
  struct Tile {
    std::optional<uint64_t> builtWith;
    uint64_t wanted = 0;
  };
  struct Spot {
    uint32_t polygon = 0;
    glm::vec3 point{};
  };

  void ReplaceTile(glm::ivec2 at, const rcPolyMesh* made);
  void LabelIslands();
  size_t SlotOf(uint32_t polygon) const;
  template <class Accept>
  std::optional<Spot> NearestSpot(glm::vec3 point, Accept accept) const;
  std::optional<Spot> StartSpot(glm::vec3 from, std::span<const Footprint> obstacles) const;

  std::shared_ptr<TiledGround> ground_;
  glm::vec3 min_, max_;
  std::vector<Tile> tiles_;
  size_t nextTile_ = 0;  // the next Carve starts here, or tiles that change often would hold up the others
  std::unique_ptr<dtNavMesh> mesh_;  // null without ground
  std::unique_ptr<dtNavMeshQuery> query_;
  std::vector<size_t> firstSlots_;  // for each tile of the mesh, its first index in `islands_`
  std::vector<int> islands_;        // for each polygon; equal if there is a path between two polygons
  std::vector<uint32_t> flood_;
};

}  // namespace engine::navigation
