#pragma once

#include <memory>
#include <vector>

#include "engine/animation/animated.h"
#include "engine/scene/scene_object.h"

namespace engine {

class AudioClip;
class ParticleEmitter;

struct Effect {
  enum class Kind {
    Activate,    // shows the target, and hides it after `seconds` unless they are 0
    Particles,   // shows the target and plays its emitters
    PunchScale,  // the target swells by `amount` and swings back
    Grow,        // the target grows from `amount` times its size, with one bounce
    Sound,
  };

  static void Describe(Type<Effect>& type);
  bool Scales() const { return kind == Kind::PunchScale || kind == Kind::Grow; }

  Kind kind = Kind::Activate;
  Ref<SceneObject> target;  // null: the EffectPlayer's own object
  float delay = 0;
  float seconds = 0;
  float amount = 0;
  std::shared_ptr<AudioClip> sound;
};
DESCRIBED_ENUM(Effect::Kind, Activate, Particles, PunchScale, Grow, Sound)

// Plays a list of small effects together, each after its own delay.
class EffectPlayer : public Animated {
 public:
  static void Describe(Type<EffectPlayer>& type);

  void Play();   // does nothing while it is playing, or while its object is hidden
  void Stop();   // restores sizes and stops emitters; what was shown stays visible
  void Reset();  // stops, and hides again what it has shown
  bool IsPlaying() const { return playing_; }

  void OnEnable() override;
  void OnDisable() override;

  std::vector<Effect> effects;
  bool playsWhenShown = false;
  bool loop = false;

 private:
  struct Progress {
    bool begun = false, ended = false;
    bool wasHidden = false;
    Ref<SceneObject> target;
    Vec3 scale{};  // the original scale
    std::vector<Ref<ParticleEmitter>> emitters;
  };

  void Animate(float seconds) override;
  void Begin(const Effect& effect, Progress& progress);
  void Advance(const Effect& effect, Progress& progress);

  std::vector<Progress> progress_;
  float time_ = 0;
  bool playing_ = false;
};

}  // namespace engine
