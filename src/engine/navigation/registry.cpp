/*
 * Keeps the enabled surfaces and obstacles, and carries obstacle changes into the ground. Watch
 * queues an obstacle, MeasureWatched stores its new footprint and marks the surfaces stale, and
 * Update then lets each stale mesh carve a few tiles per frame. Queries go to the mesh whose
 * ground is nearest to the starting point. The lists hold plain pointers, so whatever is added
 * must be removed before it is destroyed.
 */
#include "engine/navigation/registry.h"

#include "engine/navigation/nav_mesh.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/per_run.h"
#include "engine/scene/time.h"

namespace engine {
namespace navigation {
namespace {

constexpr int kTilesPerFrame = 4;
// An obstacle that keeps moving is cut out of the ground only this often, and again when it has come to rest.
constexpr float kCarveMovingEverySeconds = 0.5f;
constexpr float kAtRestAfterSeconds = 0.05f;

PerRun<Registry> registry;

}  // namespace

Registry& Registry::Current() { return *registry; }

void Registry::Add(NavSurface& surface) {
  surfaces_.push_back(&surface);
  // Obstacles may have changed while this surface wasn't listed, and MarkSurfacesStale reaches
  // only listed ones.
  surface.stale_ = true;
  ++version_;
}

void Registry::Remove(NavSurface& surface) {
  std::erase(surfaces_, &surface);
  ++version_;
}

void Registry::CarveWhole(NavSurface& surface) {
  // Obstacles in motion are stored at once too, so the whole carve uses their present places.
  MeasureWatched(/*mayWait=*/false);
  surface.stale_ = !surface.mesh_->Carve(footprints_, INT32_MAX);
  ++version_;
}

void Registry::Add(NavObstacle& obstacle) {
  obstacle.index_ = static_cast<int>(obstacles_.size());
  obstacles_.push_back(&obstacle);
  footprints_.emplace_back();
}

void Registry::Remove(NavObstacle& obstacle) {
  if (std::exchange(obstacle.watched_, false)) std::erase(watched_, &obstacle);
  const int index = obstacle.index_;
  // The last obstacle fills the gap: removing index 1 of 4 moves 3 to 1. Its footprint must move
  // along, as the two lists share their indices.
  obstacles_[index] = obstacles_.back();
  obstacles_[index]->index_ = index;
  footprints_[index] = footprints_.back();
  obstacles_.pop_back();
  footprints_.pop_back();
  MarkSurfacesStale();
}

void Registry::Watch(NavObstacle& obstacle) {
  if (!std::exchange(obstacle.watched_, true)) watched_.push_back(&obstacle);
}

void Registry::MarkSurfacesStale() {
  for (NavSurface* surface : surfaces_) surface->stale_ = true;
}

void Registry::MeasureWatched(bool mayWait) {
  const float now = Time::Game();
  std::erase_if(watched_, [&](NavObstacle* obstacle) {
    const Footprint footprint = obstacle->Measure();
    if (obstacle->seenAs_ != footprint.signature) {
      obstacle->seenAs_ = footprint.signature;
      obstacle->movedAt_ = now;
    }
    if (Footprint& carved = footprints_[obstacle->index_]; carved.signature != footprint.signature) {
      // An obstacle cut at 10.0 and last seen moving at 10.2 waits at 10.22. It is cut at 10.26 if
      // it has stopped, or from 10.5 on while it still moves.
      if (mayWait && obstacle->carvedAt_ && now - *obstacle->carvedAt_ < kCarveMovingEverySeconds &&
          now - obstacle->movedAt_ < kAtRestAfterSeconds) {
        return false;
      }
      carved = footprint;
      obstacle->carvedAt_ = now;
      MarkSurfacesStale();
    }
    // Cleared as it leaves the list, or Watch would never queue it again.
    obstacle->watched_ = false;
    return true;
  });
}

void Registry::Update() {
  if (!watched_.empty()) MeasureWatched(/*mayWait=*/true);
  for (NavSurface* surface : surfaces_) {
    // A surface without a mesh stays stale until it is built. The tile limit applies to each
    // surface separately.
    if (!surface->stale_ || !surface->mesh_) continue;
    surface->stale_ = !surface->mesh_->Carve(footprints_, kTilesPerFrame);
    ++version_;
  }
}

Registry::Nearest Registry::NearestGround(Vec3 point, int agentType) const {
  Nearest nearest;
  for (const NavSurface* surface : surfaces_) {
    if (!surface->mesh_ || surface->agentType != agentType) continue;
    const std::optional<Vec3> found = surface->mesh_->NearestPoint(point);
    // On a tie the surface that was enabled earlier wins.
    if (found && (!nearest.mesh || Distance(*found, point) < Distance(nearest.point, point))) {
      nearest = {surface->mesh_.get(), *found};
    }
  }
  return nearest;
}

std::optional<Vec3> Registry::NearestPoint(Vec3 point, int agentType) const {
  const Nearest nearest = NearestGround(point, agentType);
  return nearest.mesh ? std::optional(nearest.point) : std::nullopt;
}

bool Registry::FindPath(Vec3 from, Vec3 to, NavPath& path, int agentType) const {
  // The caller may reuse a path, so the old result must go even if no mesh answers.
  path.status = NavPathStatus::None;
  path.corners.clear();
  if (const NavMesh* mesh = NearestGround(from, agentType).mesh) mesh->FindPath(from, to, footprints_, path);
  return path.status != NavPathStatus::None;
}

Vec3 Registry::MoveAlongSurface(Vec3 from, Vec3 move, int agentType) const {
  const NavMesh* mesh = NearestGround(from, agentType).mesh;
  return mesh ? mesh->MoveAlongSurface(from, move) : kZero;
}

}  // namespace navigation

std::optional<Vec3> Navigation::NearestPoint(Vec3 point) {
  return navigation::Registry::Current().NearestPoint(point, kAgentType);
}

bool Navigation::FindPath(Vec3 from, Vec3 to, NavPath& path) {
  return navigation::Registry::Current().FindPath(from, to, path, kAgentType);
}

Vec3 Navigation::MoveAlongSurface(Vec3 from, Vec3 move) {
  return navigation::Registry::Current().MoveAlongSurface(from, move, kAgentType);
}

void detail::UpdateNavigation() { navigation::Registry::Current().Update(); }

}  // namespace engine
