#pragma once

#include <string>

#include "engine/scene/scene_object.h"

namespace engine {

// What a camera sees.
struct Shot {
  Vec3 position{};
  Quat rotation = kNoRotation;
  float fieldOfView = 40;
};

// A point of view that the blender of its group can take. Among the active ones the last activated leads.
// It places its own object: without a target it keeps the place or the direction that the object has.
class VirtualCamera : public Component {
 public:
  static void Describe(Type<VirtualCamera>& type);

  void OnEnable() override;
  void OnDisable() override;

  void Cut() { placedInFrame_ = -1; }    // its target has been put elsewhere: it has no lag to make up
  float HalfWidthAt(float depth) const;  // of its middle at least, so far away

  float fieldOfView = 40;
  Ref<SceneObject> follow;
  Vec3 offset{};  // from `follow`, along the axes of the world
  Ref<SceneObject> lookAt;
  Vec3 lookOffset{};  // from `lookAt`
  float damping = 0;  // seconds in which it makes up two thirds of its lag behind the targets
  std::string group;
  float fillsTall = 0;  // share of a tall screen's extra height that nearness fills, not sky and ground

 private:
  friend class CameraBlender;

  static VirtualCamera* Leader(std::string_view group);
  Shot Place();  // once a frame, for those that are seen

  Shot shot_;
  Vec3 followed_{}, seen_{};  // where the targets are taken to be
  Ref<SceneObject> lastFollow_, lastLookAt_;
  int64_t placedInFrame_ = -1;
};

}  // namespace engine
