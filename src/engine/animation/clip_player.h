#pragma once

#include <string>
#include <string_view>

#include "engine/animation/animated.h"
#include "engine/animation/clip_events.h"
#include "engine/animation/rig.h"

namespace engine {

// Plays one track of a motion, without states, and then keeps the last pose of the track. The track restarts
// when the object is shown again, but continues if only the component was disabled.
class ClipPlayer : public Animated {
 public:
  static void Describe(Type<ClipPlayer>& type);

  void Play();                       // plays `clip` from its start, or from its end if the speed is negative
  void Play(std::string_view name);  // sets `clip` first
  bool IsPlaying() const;

  float Length() const;  // length of `clip` in seconds; 0 if the motion doesn't have it
  float ClipTime() const { return static_cast<float>(time_); }

  void OnEnable() override;
  void OnHidden() override;
  void OnCopied(const Component& original) override;

  AddressOrInline<Motion> motion;
  std::string clip;
  float speed = 1;
  float delay = 0;  // seconds for which the first pose is held
  bool playsWhenShown = true;

 private:
  void Animate(float seconds) override;
  void Advance(float seconds);
  const Track* FindClip() const;

  std::shared_ptr<const Motion> playing_;  // keeps `track_` alive
  const Track* track_ = nullptr;
  Rig rig_;
  Rig::Pose pose_;
  ClipEvents events_;
  double time_ = 0;
  float waiting_ = 0;
  bool runs_ = false;
  bool begins_ = false;
  bool changed_ = false;  // Play was called since the last frame
  bool asked_ = false;    // Play was called since the object was last hidden
};

}  // namespace engine
