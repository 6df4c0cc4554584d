#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
namespace engine {
class Material;
}

// At the end of a day, the rest of the work completes itself, from the player outwards.
class WorkWave : public Component {
 public:
  static constexpr float kSeconds = 1.2f;

  static WorkWave& Over(BaseStepClass& step);  // the first call starts it, over everything painted today

  // For work in pieces: when the wave reaches it, a piece shrinks away (Take) or drops into place (Bring).
  void Take(SceneObject* piece) const;
  void Bring(SceneObject* piece) const;
  float SecondsUntil(const SceneObject* piece) const;  // until the wave arrives there

 private:
  void Begin(Vec3 from);
  Routine Spread();

  Vec3 from_{};
  std::vector<std::shared_ptr<engine::Material>> painted_;
};
