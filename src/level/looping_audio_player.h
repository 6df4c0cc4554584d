#pragma once

#include "state/looping_sound.h"

// A looping sound of the level: a motor, a fountain, a dog.
class LoopingAudioPlayer : public LoopingSound {
 public:
  enum class AudioType { FountainFlow, DogBark };

  static LoopingAudioPlayer* ForWork(std::shared_ptr<engine::AudioClip> clip);  // silent, on the step's layer

  void PlayAndVibrate(bool play);
  void SetDampAndDis(AudioType type);  // it gets quieter with the distance to the player

  void OnDisable() override;

 private:
  bool vibrates_ = false;
};

// From now on, sounds are heard from the player's position in the level, not from the camera's.
void ListenFromPlayer();
