#pragma once

#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"

namespace engine {

// Plays clips while it is enabled. Changes to mute, volume and the distances also apply to sounds that are
// already playing: at once, or with a short fade if they loop. It keeps time without a sound device too, so a
// run plays the same with and without one.
class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;  // for Play; may be null
  bool loop = false;
  bool playOnEnable = false;
  bool mute = false;
  float volume = 1;
  float pitch = 1;
  float fadeSeconds = 0.3f;  // length of the fade-out after Stop; Play called during it continues a loop

  float spatialBlend = 0;  // 0: equally loud everywhere; 1: by the distance to the listener
  float minDistance = 1;   // full volume up to here, then falling linearly
  float maxDistance = 500;
  float spread = 0;  // degrees; at 180 the sound has no direction

  void Play();  // a loop that is already playing this clip just goes on
  void PlayOneShot(const std::shared_ptr<AudioClip>& once, float volumeScale = 1);  // stops no other sounds
  void Stop();
  bool IsPlaying() const;

  static void Describe(Type<AudioSource>& type);

 private:
  void OnEnable() override;
  void OnDisable() override;
};

// The place from which sounds are heard. Of several, the one that was enabled last counts. Without any, all
// sounds are heard as if from nearby.
class AudioListener : public Component {
 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
