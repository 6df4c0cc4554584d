#pragma once

#include <memory>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/assets/type.h"

namespace engine {
class AudioClip;
}

namespace Tessel {

// Assets for Audio::SetMixer. A group sets the sounds' volume; a mixer names a group.
struct AudioMixerGroup : engine::Asset {
  static void Describe(engine::Type<AudioMixerGroup>& type);

  float volume = 1;
};

struct AudioMixer : engine::Asset {
  static void Describe(engine::Type<AudioMixer>& type);

  std::shared_ptr<AudioMixerGroup> outputGroup;
};

// One looping track and any number of overlapping sounds, which continue across scenes. A `resName` is a key
// of the resource cache; a missing clip is ignored. Game code should call FeedBackManager instead, which
// applies the player's settings.
class Audio {
 public:
  using Clip = std::shared_ptr<engine::AudioClip>;

  // Does nothing if this track is already playing; a new one starts unmuted.
  static void PlayBGM(std::string_view resName);
  static void PlayBGM(const Clip& audioClip);
  static void ClearBGM();
  static void SetMuteBGM(bool isMute);

  static void FadeTune();  // fades out a sound of 6 s or more; PlayBGM calls it for a new track

  static void PlaySound(std::string_view resName);
  static void PlaySound(const Clip& audioClip);
  static float OneShotLength();         // seconds of the sound played last
  static void SetMute(bool isMusicOn);  // false silences the sounds, never the track

  // Routes sounds through a cached mixer group. Call it before the first sound.
  static void SetMixer(std::string_view resName);
};

}  // namespace Tessel

using Tessel::Audio;
