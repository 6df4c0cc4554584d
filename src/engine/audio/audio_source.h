#pragma once

#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"

namespace engine {

// Plays clips while it is enabled. Changes to mute, volume and the distances also apply to sounds that are
// already playing: at once, or with a short fade if they loop. Without a sound device, a clip still counts as
// playing until its end, so the game behaves the same.
class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;  // for Play; may be null
  bool loop = false;
  bool mute = false;
  float volume = 1;
  float pitch = 1;
  float fadeSeconds = 0.3f;  // fade-out after Stop; if Play is called during the fade, a loop continues

  float spatialBlend = 0;  // 0: equally loud everywhere; 1: quieter the further away the listener is
  float minDistance = 1;   // full volume up to here, then falling linearly
  float maxDistance = 500;
  float spread = 0;  // degrees; at 180 the sound has no direction

  void Play();  // a loop that is already playing this clip just goes on
  void PlayOneShot(const std::shared_ptr<AudioClip>& once, float volumeScale = 1);  // other sounds continue
  void Stop();
  bool IsPlaying() const;

  static void Describe(Type<AudioSource>& type);

 private:
  void OnDisable() override;
};

// The point from which sounds are heard. If several listeners are enabled, the one enabled last counts.
// Without one, all sounds are as loud as from nearby.
class AudioListener : public Component {
 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
