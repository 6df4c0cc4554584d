#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

// On a person's model, below the object that the game moves: the role turns and climbs at once, its looks
// follow. The head leads a turn, the trunk leans into it, and kerbs become soft steps.
class Poise : public Component {
 public:
  static void Describe(Type<Poise>& type);

  void OnEnable() override;
  void OnLateFrame() override;
  void OnDisable() override;

  std::string head = "head";
  std::string trunk = "spine";

 private:
  // A turn on top of what the animator gave a bone.
  struct Extra {
    void Apply(Quat turn);

    Ref<SceneObject> bone;
    Quat plain = kNoRotation, shown = kNoRotation;
  };

  void SetSag(float sag);

  Extra head_, trunk_;
  Vec3 lastForward_{};
  float lastHeight_ = 0;
  float turnRate_ = 0;  // degrees a second, smoothed
  float sag_ = 0;       // of the model below its place
  bool fresh_ = true;
};

}  // namespace engine
