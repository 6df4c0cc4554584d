#pragma once

#include "framework/engine_names.h"

namespace engine {
class Camera;
}

// Follows a target in y and z. While a finger moves the main camera, this object follows the camera instead.
class Src_CameraFollowRoleMove : public Component {
 public:
  void BackCamera();

  bool isFingerMove = false;
  bool canFollow = true;         // false while it glides back to the target
  Ref<SceneObject> initReadObj;  // its position at the start determines `offset`
  Ref<SceneObject> targetObj;
  Vec3 offset{}, initPos{};

  static void Describe(Type<Src_CameraFollowRoleMove>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  Vec3 FollowPoint() const;

  bool lastFingerState = false;
  Ref<engine::Camera> mainCamera_;
};
