#pragma once

#include <memory>
#include <string>

#include "engine/scene/scene_object.h"

namespace engine {

namespace navigation {
class NavMesh;
class Registry;
}  // namespace navigation

// Ground for paths, for walkers of radius 0.2 and height 2 who can climb steps of 0.2. It is only used while
// its object is active, so several houses can be built in the same place.
class NavSurface : public Component {
 public:
  int agentType = 0;
  std::string layer = "Nav_Plane";  // the layer of the ground's colliders

  NavSurface();
  ~NavSurface() override;

  // Builds the ground from the solid box and mesh colliders on its object and below, at their current
  // positions. Also cuts all obstacles out of it before returning.
  void Build();

  static void Describe(Type<NavSurface>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class navigation::Registry;

  std::unique_ptr<navigation::NavMesh> mesh_;
  bool stale_ = false;  // obstacles have changed, and not all tiles are rebuilt yet
};

}  // namespace engine
