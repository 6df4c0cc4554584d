#pragma once

#include <string>

#include "engine/scene/scene_object.h"

namespace engine {

struct Shot {
  Vec3 position{};
  Quat rotation = kNoRotation;
  float fieldOfView = 40;
};

// A point of view for the CameraBlender of its group, which uses the active virtual camera that was enabled
// last. This component moves its own object. Without `follow` the object keeps its position, without `lookAt`
// its direction.
class VirtualCamera : public Component {
 public:
  static void Describe(Type<VirtualCamera>& type);

  void OnEnable() override;
  void OnDisable() override;

  void Cut() { placedInFrame_ = -1; }    // call this when the target has jumped, to follow without lag
  float HalfWidthAt(float depth) const;  // half the width seen at this depth, at most that of a 9:16 screen

  float fieldOfView = 40;
  Ref<SceneObject> follow;
  Vec3 offset{};  // from `follow`, along the axes of the world
  Ref<SceneObject> lookAt;
  Vec3 lookOffset{};  // from `lookAt`
  float damping = 0;  // seconds in which the camera makes up two thirds of its lag
  std::string group;
  float fillsTall = 0;  // on tall screens: 0 shows more sky and ground, 1 cuts off the sides instead

 private:
  friend class CameraBlender;

  static VirtualCamera* Leader(std::string_view group);
  Shot FollowTargets();  // runs once per frame, for cameras in use; returns the new view

  Shot shot_;
  Vec3 followed_{}, seen_{};  // smoothed positions of the targets
  int64_t placedInFrame_ = -1;
};

}  // namespace engine
