#pragma once

#include "framework/engine_names.h"

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

// One looping sound: a motor, a fountain, a dog. The sound setting is asked at each call.
class LoopingAudioPlayer : public Component {
 public:
  enum class AudioType { FountainFlow, DogBark };
  static constexpr char kTemplate[] = "Assets/DynamicRes/Audio/循环音效播放器.prefab";

  static LoopingAudioPlayer* ForWork(std::shared_ptr<engine::AudioClip> clip);  // silent, on the step's layer

  void InitClip(std::shared_ptr<engine::AudioClip> clip);  // before all else
  void Play(bool play);
  void PlayAndVibrate(bool play);
  void SetDampAndDis(AudioType type);  // it grows quieter with the distance to the player

  Ref<engine::AudioSource> audioSource;

  void OnDisable() override;

 private:
  bool Switch(bool play);  // gives whether that changed anything

  bool vibrates_ = false;
};

// From now on distances are heard from the level's player instead of the camera.
void ListenFromPlayer();
