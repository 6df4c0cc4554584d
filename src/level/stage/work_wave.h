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

  // Returns the step's wave. The first call starts it, and it spreads over all surfaces painted today.
  static WorkWave& Over(BaseStepClass& step);

  // For work in pieces: when the wave reaches it, a piece shrinks away (Take) or drops into place (Bring).
  void Take(SceneObject* piece) const;
  void Bring(SceneObject* piece) const;
  float SecondsUntil(const SceneObject* piece) const;  // until the wave reaches the piece

 private:
  void Begin(Vec3 from);
  Routine Spread();

  Vec3 from_{};
  std::vector<std::shared_ptr<engine::Material>> painted_;
};
