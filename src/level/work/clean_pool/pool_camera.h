#pragma once

#include "framework/engine_names.h"

namespace engine {
class VirtualCamera;
}

// Added to the virtual camera that follows the cleaner's head. It also keeps the worker at the other end of
// the rope in view: the camera looks at a point between the two, and moves back as far as needed.
class PoolCamera : public Component {
 public:
  static void Describe(Type<PoolCamera>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  void Approach(float share);  // moves this share of the way to the ideal position

  Ref<SceneObject> worker_;
  Ref<engine::VirtualCamera> camera_;
  Vec3 offset_{}, lookOffset_{};  // the camera's offsets before this component changes them
};
