#pragma once

#include <vector>

#include "engine/navigation/nav_obstacle.h"
#include "engine/navigation/nav_path.h"
#include "engine/navigation/nav_surface.h"

namespace engine::navigation {

// All enabled surfaces and obstacles. Each removes itself when it is disabled.
class Registry {
 public:
  static Registry& Current();

  void Add(NavSurface& surface);
  void Remove(NavSurface& surface);
  void CarveWhole(NavSurface& surface);

  void Add(NavObstacle& obstacle);
  void Remove(NavObstacle& obstacle);
  void Watch(NavObstacle& obstacle);  // call it when the obstacle may have changed

  void Update();
  int Version() const { return version_; }  // changes whenever a query might return a new result

  std::optional<Vec3> NearestPoint(Vec3 point, int agentType) const;
  bool FindPath(Vec3 from, Vec3 to, NavPath& path, int agentType) const;
  Vec3 MoveAlongSurface(Vec3 from, Vec3 move, int agentType) const;

 private:
  struct Nearest {
    const NavMesh* mesh = nullptr;
    Vec3 point{};
  };

  Nearest NearestGround(Vec3 point, int agentType) const;
  void MeasureWatched(bool mayWait);
  void MarkSurfacesStale();

  std::vector<NavSurface*> surfaces_;
  std::vector<NavObstacle*> obstacles_;
  std::vector<Footprint> footprints_;  // one for each of `obstacles_`
  std::vector<NavObstacle*> watched_;
  int version_ = 0;
};

}  // namespace engine::navigation
