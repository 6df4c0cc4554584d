#pragma once

#include <memory>
#include <string>

#include "engine/scene/scene_object.h"

namespace engine {

namespace navigation {
class NavMesh;
class Registry;
}  // namespace navigation

// Ground that paths lead over, for walkers of radius 0.2 and height 2 who take steps of 0.2. It answers only
// while its object is active, so several built houses can lie in one place.
class NavSurface : public Component {
 public:
  int agentType = 0;
  std::string layer = "Nav_Plane";  // of the ground's colliders

  NavSurface();
  ~NavSurface() override;

  // From the solid box and mesh colliders on its object and below, where they stand now. Finishes inside the
  // call, the obstacles carved.
  void Build();

  static void Describe(Type<NavSurface>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class navigation::Registry;

  std::unique_ptr<navigation::NavMesh> mesh_;
  bool stale_ = false;  // obstacles have changed since it was carved
};

}  // namespace engine
