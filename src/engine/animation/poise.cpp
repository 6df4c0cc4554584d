/*
 * Derives soft secondary motion from how the parent object turns and rises. Each late frame
 * measures the parent's turn rate and change of height, then turns them into extra rotations of
 * two bones and a vertical offset of the model. Both effects are written as differences from what
 * was there before, so they don't pile up.
 */
#include "engine/animation/poise.h"

#include "engine/assets/describe.h"
#include "engine/scene/time.h"

namespace engine {
namespace {
constexpr float kSmoothingSeconds = 0.1f;
constexpr float kHeadLeadSeconds = 0.08f;
constexpr float kMaxHeadDegrees = 35;
constexpr float kLeanPerTurnRate = 1 / 60.f;
constexpr float kMaxLeanDegrees = 8;
constexpr float kFastestTurn = 720;  // degrees per second; faster turns count as this
constexpr float kCatchUpRate = 14;   // per second
constexpr float kHighestStep = 0.3f;
constexpr float kNoSag = 1e-4f;
}  // namespace

void Poise::Describe(Type<Poise>& type) { type.Fields<&Poise::head, &Poise::trunk>(); }

void Poise::Extra::Apply(Quat turn) {
  if (!bone) return;
  // A rotation other than the one last written means that something has posed the bone since, so
  // it becomes the new base. Otherwise the old base is used again.
  if (bone->LocalRotation() != shown) plain = bone->LocalRotation();
  bone->SetLocalRotation(turn * plain);
  shown = bone->LocalRotation();
}

void Poise::SetSag(float sag) {
  if (sag != sag_) Object()->SetLocalPosition(Object()->LocalPosition() + kDown * (sag - sag_));
  sag_ = sag;
}

void Poise::OnEnable() { fresh_ = true; }

void Poise::OnDisable() {
  turnRate_ = 0;
  SetSag(0);
}

void Poise::OnLateFrame() {
  const SceneObject* role = Object()->Parent();
  const float seconds = Time::FrameSeconds();
  if (!role || seconds <= 0) return;
  const Vec3 forward = Flat(role->Forward());
  const float height = role->Position().y;
  // Starts from the parent's present state; a turn or climb made while this was disabled would
  // otherwise count as one huge step.
  if (std::exchange(fresh_, false)) {
    head_.bone = Object()->FindInChildren(head);
    trunk_.bone = Object()->FindInChildren(trunk);
    lastForward_ = forward;
    lastHeight_ = height;
  }

  const float rate = SignedAngle(lastForward_, forward, kUp) / seconds;
  lastForward_ = forward;
  // At 0.02 s per frame this goes a fifth of the way to the measured rate. A steady 300 degrees
  // per second leads the head by 24 degrees and leans the trunk by 5.
  turnRate_ = Lerp(turnRate_, std::clamp(rate, -kFastestTurn, kFastestTurn), seconds / kSmoothingSeconds);
  head_.Apply(AngleAxis(std::clamp(turnRate_ * kHeadLeadSeconds, -kMaxHeadDegrees, kMaxHeadDegrees), kUp));
  trunk_.Apply(
      AngleAxis(std::clamp(-turnRate_ * kLeanPerTurnRate, -kMaxLeanDegrees, kMaxLeanDegrees), kForward));

  const float step = height - lastHeight_;
  lastHeight_ = height;
  // Adding the step keeps the model at its old height, and the decay then lets it catch up. A kerb
  // of 0.15 at 0.02 s per frame leaves a sag of about 0.11. A step above the limit clears the sag
  // at once.
  const float sag = std::abs(step) > kHighestStep ? 0 : (sag_ + step) * std::exp(-kCatchUpRate * seconds);
  SetSag(std::abs(sag) < kNoSag ? 0 : sag);
}

}  // namespace engine

DESCRIBED(engine::Poise);
