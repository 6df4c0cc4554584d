#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace engine {

// A smooth curve through waypoints. Position 1.5 is between the second and the third; End() is the last.
class Path : public Component {
 public:
  std::vector<Vec3> waypoints;  // in the space of its object

  float End() const { return std::max(static_cast<float>(waypoints.size()) - 1, 0.f); }
  Vec3 PointAt(float position) const;  // in the world
  Vec3 DirectionAt(float position) const;

  static void Describe(Type<Path>& type);
};

// Lets code place its object on a path, facing along it.
class PathFollower : public Component {
 public:
  Ref<Path> path;

  float Position() const { return position_; }
  void SetPosition(float position);  // moves the object at once

  static void Describe(Type<PathFollower>& type);

 private:
  float position_ = 0;
};

}  // namespace engine
