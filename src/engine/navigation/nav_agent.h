#pragma once

#include <optional>

#include "engine/navigation/nav_path.h"
#include "engine/scene/scene_object.h"

namespace engine {

// A walker's handle for asking the way from where its object stands. It moves nobody.
class NavAgent : public Component {
 public:
  int agentType = 0;  // which surfaces it asks
  // Kept for its owner; all surfaces are built for one size.
  float radius = 0.2f;
  float height = 2;
  float speed = 3.5f;
  float angularSpeed = 120;

  void Warp(Vec3 position);
  std::optional<Vec3> NearestPoint(Vec3 point);  // asking the same again costs nothing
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
