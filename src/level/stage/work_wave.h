#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
namespace engine {
class Material;
}

// At the day's end, what is left of the work completes itself from the hero outwards.
class WorkWave : public Component {
 public:
  static constexpr float kSeconds = 1.2f;

  static WorkWave& Over(BaseStepClass& step);  // the first call starts it, over all that is painted today

  // For work in pieces: the one shrinks away as the wave reaches it, the other drops into place.
  void Take(SceneObject* piece) const;
  void Bring(SceneObject* piece) const;
  float SecondsUntil(const SceneObject* piece) const;  // it arrives there

 private:
  void Begin(Vec3 from);
  Routine Spread();

  Vec3 from_{};
  std::vector<std::shared_ptr<engine::Material>> painted_;
};
