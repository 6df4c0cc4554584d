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
  void Take(SceneObject* piece);
  void Bring(SceneObject* piece) const;
  // What stands as tall as they do drops only once the picture is arranged around it.
  void Expect(SceneObject* piece) { expected_.push_back(piece); }

  const std::vector<SceneObject*>& Taken() const { return taken_; }
  const std::vector<SceneObject*>& Expected() const { return expected_; }

  float SecondsUntil(const SceneObject* piece) const;  // it arrives there

 private:
  void Begin(Vec3 from);
  void FindWaitingMud();
  Routine Spread();

  Vec3 from_{};
  std::vector<SceneObject*> taken_, expected_;  // none is destroyed before the day is over
  std::vector<std::shared_ptr<engine::Material>> painted_, muddy_;
};
