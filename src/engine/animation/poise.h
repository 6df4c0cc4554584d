#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

// Belongs on a character's model, below the object that the game moves. That object turns and climbs at once;
// the model follows softly: the head leads a turn, the trunk leans into it, and kerbs become soft steps.
class Poise : public Component {
 public:
  static void Describe(Type<Poise>& type);

  void OnEnable() override;
  void OnLateFrame() override;
  void OnDisable() override;

  std::string head = "head";
  std::string trunk = "spine";

 private:
  // An extra rotation on top of a bone's animated one.
  struct Extra {
    void Apply(Quat turn);

    Ref<SceneObject> bone;
    Quat plain = kNoRotation, shown = kNoRotation;
  };

  void SetSag(float sag);

  Extra head_, trunk_;
  Vec3 lastForward_{};
  float lastHeight_ = 0;
  float turnRate_ = 0;  // degrees per second, smoothed
  float sag_ = 0;       // how far the model is below its normal position
  bool fresh_ = true;
};

}  // namespace engine
