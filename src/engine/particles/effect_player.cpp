/*
 * Runs a list of timed effects on scene objects, with one Progress per effect to remember what has
 * to be undone. Play only resets the clock and the flags; Animate then begins each effect when its
 * delay has passed and advances it until it ends. Stop and Reset use the stored target, scale and
 * visibility to put things back. Hiding the player stops it.
 */
#include "engine/particles/effect_player.h"

#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "engine/particles/particle_emitter.h"
#include "engine/routines/ease.h"

namespace engine {
namespace {
using Kind = Effect::Kind;

// Rises to about 1, falls to about -0.4 and ends at 0.
float Punch(float t) { return 1.3f * std::sin(2 * kPi * t) * (1 - t); }

float SizeAt(const Effect& effect, float t) {
  // A punch swings around the full size and ends there, while Grow starts at `amount` and ends at
  // 1.
  if (effect.kind == Kind::PunchScale) return 1 + effect.amount * Punch(t);
  return effect.amount + (1 - effect.amount) * Eased(Ease::OutBack, t);
}

}  // namespace

void Effect::Describe(Type<Effect>& type) {
  type.Fields<&Effect::kind, &Effect::target, &Effect::delay, &Effect::seconds, &Effect::amount,
              &Effect::sound>();
}

void EffectPlayer::Describe(Type<EffectPlayer>& type) {
  type.Fields<&EffectPlayer::effects, &EffectPlayer::playsWhenShown, &EffectPlayer::loop>();
  type.Calls<&EffectPlayer::Play, &EffectPlayer::Stop>();
}

void EffectPlayer::OnEnable() {
  Animated::OnEnable();
  if (playsWhenShown) Play();
}

void EffectPlayer::OnDisable() {
  Animated::OnDisable();
  Stop();
}

void EffectPlayer::Play() {
  if (playing_ || !IsActive()) return;
  playing_ = true;
  time_ = 0;
  // The wasHidden flags survive, so Reset still knows after several rounds what to hide.
  for (Progress& progress : progress_) progress.begun = progress.ended = false;
}

void EffectPlayer::Stop() {
  playing_ = false;
  // The lists can differ in length, because progress_ is only fitted to the effects in Animate.
  for (size_t i = 0; i < std::min(effects.size(), progress_.size()); i++) {
    Progress& progress = progress_[i];
    if (!progress.begun || !progress.target) continue;
    if (effects[i].Scales() && !progress.ended) {
      progress.ended = true;
      progress.target->SetLocalScale(progress.scale);
    }
    // Emitters are stopped even if the effect has ended, since with 0 seconds it ends at once
    // while they play on.
    if (effects[i].kind != Kind::Particles) continue;
    for (ParticleEmitter* emitter : progress.emitters) {
      if (emitter) emitter->Stop();
    }
  }
}

void EffectPlayer::Reset() {
  Stop();
  for (Progress& progress : progress_) {
    if (std::exchange(progress.wasHidden, false) && progress.target) progress.target->SetActive(false);
  }
}

void EffectPlayer::Begin(const Effect& effect, Progress& progress) {
  SceneObject* target = effect.target ? effect.target.Get() : Object();
  progress.begun = true;
  progress.target = target;
  progress.scale = target->LocalScale();
  if (effect.kind == Kind::Sound) target->GetOrAdd<AudioSource>()->PlayOneShot(effect.sound);
  if (effect.kind != Kind::Activate && effect.kind != Kind::Particles) return;
  // In a later round the target is already visible, so the flag is only ever added here, not
  // overwritten.
  progress.wasHidden |= !target->IsActiveSelf();
  target->SetActive(true);
  if (effect.kind != Kind::Particles) return;
  if (progress.emitters.empty()) {
    for (ParticleEmitter* emitter : target->GetAllInChildren<ParticleEmitter>())
      progress.emitters.push_back(emitter);
  }
  for (ParticleEmitter* emitter : progress.emitters) {
    if (emitter) emitter->Play();
  }
}

void EffectPlayer::Advance(const Effect& effect, Progress& progress) {
  const float passed = time_ - effect.delay;
  // A target that is gone counts as ended; otherwise the player would never finish. An effect of 0
  // seconds ends in its first frame, so the division below isn't reached.
  progress.ended = passed >= effect.seconds || !progress.target;
  if (!progress.target) return;
  if (effect.Scales()) {
    progress.target->SetLocalScale(progress.scale *
                                   (progress.ended ? 1 : SizeAt(effect, passed / effect.seconds)));
  } else if (effect.kind == Kind::Activate && progress.ended && effect.seconds > 0) {
    progress.target->SetActive(false);
  }
}

void EffectPlayer::Animate(float seconds) {
  if (!playing_) return;
  time_ += seconds;
  progress_.resize(effects.size());
  bool ended = true;
  // An effect may hide this player's own object, which stops the player.
  for (size_t i = 0; i < progress_.size() && playing_; i++) {
    Progress& progress = progress_[i];
    if (!progress.begun && time_ >= effects[i].delay) Begin(effects[i], progress);
    // Checked again, because Begin can run code that stops the player.
    if (playing_ && progress.begun && !progress.ended) Advance(effects[i], progress);
    ended &= progress.ended;
  }
  if (!ended || !playing_) return;
  // Cleared first, because Play does nothing while this is set.
  playing_ = false;
  if (loop) Play();
}

}  // namespace engine

DESCRIBED(engine::Effect);
DESCRIBED(engine::EffectPlayer);
