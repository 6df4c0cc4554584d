/*
 * Plays one track on a rig, frame by frame. Play only resets the clock and sets flags; the next
 * Animate looks the track up, binds the rig if needed, lets Advance move the clock, and shows the
 * pose at the new time. Events passed on the way are collected and called as the last step.
 */
#include "engine/animation/clip_player.h"

#include "engine/animation/playback_speed.h"
#include "engine/assets/describe.h"
#include "engine/debug/log.h"

namespace engine {

void ClipPlayer::Describe(Type<ClipPlayer>& type) {
  type.Fields<&ClipPlayer::motion, &ClipPlayer::clip, &ClipPlayer::speed, &ClipPlayer::delay,
              &ClipPlayer::playsWhenShown>();
  type.Call("Play", static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Play));
}

const Track* ClipPlayer::FindClip() const { return motion ? motion->Find(clip) : nullptr; }

float ClipPlayer::Length() const {
  const Track* track = FindClip();
  return track ? track->length : 0;
}

void ClipPlayer::Play(std::string_view name) {
  clip = name;
  Play();
}

void ClipPlayer::Play() {
  if (!FindClip()) Warn(Object()->Path(), ": the clip player has no clip \"", clip, "\"");
  runs_ = begins_ = changed_ = asked_ = true;
  time_ = speed < 0 ? Length() : 0;
  waiting_ = delay;
}

bool ClipPlayer::IsPlaying() const { return runs_ && IsActive(); }

void ClipPlayer::OnEnable() {
  Animated::OnEnable();
  if (playsWhenShown && !asked_ && !clip.empty()) Play();
}

void ClipPlayer::OnHidden() {
  runs_ = asked_ = false;
  rig_.Release();
}

void ClipPlayer::OnCopied(const Component& original) {
  rig_.TakeRestFrom(static_cast<const ClipPlayer&>(original).rig_);
}

void ClipPlayer::Advance(float seconds) {
  RejectNonFiniteSpeed(speed, *Object());
  // Time left over from the delay goes to the clip: with 0.02 s to wait and a frame of 0.05 s, it
  // moves by 0.03 s times the speed.
  const float waited = std::min(waiting_, seconds);
  waiting_ -= waited;
  if (waiting_ > 0) return;
  const double before = time_;
  time_ += (seconds - waited) * speed;
  if (!track_->loop) {
    runs_ = speed < 0 ? time_ > 0 : time_ < track_->length;
    time_ = std::clamp<double>(time_, 0, track_->length);
  }
  events_.Pass(*track_, track_->loop, before, time_, begins_);
  // Reached only once the delay is over, so an event at the start of the clip still counts in the
  // first pass.
  begins_ = false;
  if (!track_->wheels.empty()) rig_.Roll(track_, rig_.TakeDistance());
}

void ClipPlayer::Animate(float seconds) {
  if (!runs_) return;
  const bool changed = std::exchange(changed_, false);
  const Track* wanted = changed ? FindClip() : track_;
  if (!wanted) {
    runs_ = false;
    return;
  }
  if (wanted != track_ || !rig_.IsBound()) {
    // `motion` may be replaced while the clip runs, so the owner of `track_` changes only after a
    // Play.
    if (changed) playing_ = motion;
    track_ = wanted;
    rig_.Bind(Object(), {&track_, 1});
  }
  Advance(seconds);
  rig_.Rest(pose_);
  rig_.Sample(track_, track_->TimeInPass(time_, track_->loop), pose_);
  rig_.Show(pose_);
  events_.Call(Object());
}

}  // namespace engine

DESCRIBED(engine::ClipPlayer);
