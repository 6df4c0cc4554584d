#pragma once

#include <string>

#include "engine/scene/scene_object.h"

namespace engine {

// The view of a camera.
struct Shot {
  Vec3 position{};
  Quat rotation = kNoRotation;
  float fieldOfView = 40;
};

// A point of view for the CameraBlender of its group, which uses the active one that was enabled last. It
// moves its own object; without a target, the object keeps its position or direction.
class VirtualCamera : public Component {
 public:
  static void Describe(Type<VirtualCamera>& type);

  void OnEnable() override;
  void OnDisable() override;

  void Cut() { placedInFrame_ = -1; }    // call this when the target has jumped, to follow without lag
  float HalfWidthAt(float depth) const;  // half the width that is visible at this depth on any screen

  float fieldOfView = 40;
  Ref<SceneObject> follow;
  Vec3 offset{};  // from `follow`, along the axes of the world
  Ref<SceneObject> lookAt;
  Vec3 lookOffset{};  // from `lookAt`
  float damping = 0;  // seconds in which it catches up with two thirds of its lag
  std::string group;
  float fillsTall = 0;  // on tall screens, from 0 (see more sky and ground) to 1 (see things larger)

 private:
  friend class CameraBlender;

  static VirtualCamera* Leader(std::string_view group);
  Shot Place();  // runs once per frame, for cameras in use

  Shot shot_;
  Vec3 followed_{}, seen_{};  // smoothed positions of the targets
  Ref<SceneObject> lastFollow_, lastLookAt_;
  int64_t placedInFrame_ = -1;
};

}  // namespace engine
