#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"

namespace engine {

class SoundOutput;

struct AudibleSound {
  std::string name;
  float gain = 0;
  float pan = 0;  // -1 left to 1 right
  float speed = 1;
};

// Keeps track of all playing sounds: how loud each one is, from which side it comes and when it ends.
class Mixer {
 public:
  static std::vector<AudibleSound> Audible();  // what a player would hear now, for tests
  static int RequestedCount();                 // how many sounds the game has asked for since it started

  static void Start();
  static void SetOutput(std::unique_ptr<SoundOutput> output);  // for sounds that begin from now on
  static void Update();
  static void SetPaused(bool paused);

 private:
  friend class AudioSource;
  friend class AudioListener;

  static void Play(AudioSource* source);
  static void PlayOneShot(AudioSource* source, const std::shared_ptr<AudioClip>& clip, float volume);
  static void Stop(const AudioSource* source);
  static bool IsPlaying(const AudioSource* source);
  static void AddListener(AudioListener* listener);
  static void RemoveListener(AudioListener* listener);
};

}  // namespace engine
