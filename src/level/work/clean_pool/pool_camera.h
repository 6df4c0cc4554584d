#pragma once

#include "framework/engine_names.h"

namespace engine {
class VirtualCamera;
}

// Beside the virtual camera that follows the cleaner's head: it keeps the worker at the rope's other end in
// the picture, by looking between the two and drawing back as far as that takes.
class PoolCamera : public Component {
 public:
  static void Describe(Type<PoolCamera>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  void Frame(float share);  // of the way to where it should be

  Ref<SceneObject> worker_;
  Ref<engine::VirtualCamera> camera_;
  Vec3 offset_{}, lookOffset_{};  // as authored
};
