#pragma once

#include <string>
#include <string_view>

#include "engine/animation/animated.h"
#include "engine/animation/clip_events.h"
#include "engine/animation/rig.h"

namespace engine {

// Plays one track of a motion, without states, while it is enabled. It holds its last picture.
// Shown again, it begins anew; only switched off and on, it goes on where it stood.
class ClipPlayer : public Animated {
 public:
  static void Describe(Type<ClipPlayer>& type);

  void Play();                       // `clip` from its start; from its end when the speed is negative
  void Play(std::string_view name);  // makes this the `clip` first
  bool IsPlaying() const;

  float Length() const;  // seconds of `clip`; 0 when the motion has none of that name
  float ClipTime() const { return static_cast<float>(time_); }

  void OnEnable() override;
  void OnHidden() override;
  void OnCopied(const Component& original) override;

  AddressOrInline<Motion> motion;
  std::string clip;
  float speed = 1;
  float delay = 0;  // seconds for which the first picture stands
  bool playsWhenShown = true;

 private:
  void Animate(float seconds) override;
  void Advance(float seconds);
  const Track* FindClip() const;

  std::shared_ptr<const Motion> playing_;  // keeps the track
  const Track* track_ = nullptr;
  Rig rig_;
  Rig::Pose pose_;
  ClipEvents events_;
  double time_ = 0;
  float waiting_ = 0;
  bool runs_ = false;
  bool begins_ = false;
  bool changed_ = false;  // the clip
  bool asked_ = false;    // to play, since it was last hidden
};

}  // namespace engine
