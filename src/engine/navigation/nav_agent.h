#pragma once

#include <optional>

#include "engine/navigation/nav_path.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Finds paths for a walker from the position of its object. It doesn't walk by itself.
class NavAgent : public Component {
 public:
  int agentType = 0;  // which surfaces it can walk on
  // Paths ignore `radius` and `height`, and always assume kWalkerRadius and kWalkerHeight.
  float radius = 0.2f;
  float height = 2;
  float speed = 3.5f;
  float angularSpeed = 120;

  void Warp(Vec3 position);
  std::optional<Vec3> NearestPoint(Vec3 point);  // caches the last result
  bool FindPath(Vec3 target, NavPath& path) const;

  static void Describe(Type<NavAgent>& type);

 private:
  struct Question {
    Vec3 point;
    int agentType;
    int groundVersion;

    bool operator==(const Question&) const = default;
  };

  std::optional<Question> lastQuestion_;
  std::optional<Vec3> lastAnswer_;
};

}  // namespace engine
