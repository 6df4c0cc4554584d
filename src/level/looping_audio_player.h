#pragma once

#include "state/looping_sound.h"

// A looping sound in the level, such as a motor, a fountain or a barking dog.
class LoopingAudioPlayer : public LoopingSound {
 public:
  enum class AudioType { FountainFlow, DogBark };

  static LoopingAudioPlayer* ForWork(std::shared_ptr<engine::AudioClip> clip);  // doesn't play it yet

  void PlayAndVibrate(bool play);
  void SetDampAndDis(AudioType type);  // makes the sound fade with distance from the player

  void OnDisable() override;

 private:
  bool vibrates_ = false;
};

// From now on, sounds are heard from the player's position in the level, not from the camera's.
void ListenFromPlayer();
