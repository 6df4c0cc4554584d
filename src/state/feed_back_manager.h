#pragma once

#include "framework/engine_names.h"
#include "framework/vela/singleton.h"

namespace engine {
class AudioClip;
}

// Plays clicks, sounds, music and vibrations, if the player's settings allow them. The settings are checked
// only at the call: a sound that was refused doesn't start when sounds are switched on later.
class FeedBackManager : public SingletonBehaviour<FeedBackManager> {
 public:
  using Clip = std::shared_ptr<engine::AudioClip>;

  void ClickBtn();
  void OneShot_PlaySound(const Clip& clip);
  void OneShot_Vibrate();
  void OneShot_PlaySoundAndVibrate(const Clip& clip);
  void Loop_Vibrate();
  void StopLoop_Vibrate();
  void Loop_BGM(const Clip& clip);
  void StopLoop_BGM();
  void SetMute_BGM(bool mute);
};

// Vibrates regardless of the settings.
class VibrateManager : public SingletonBehaviour<VibrateManager> {
 public:
  void VibrateDefault();
  void PlayLoopVibrate(float interval);  // ignored if it already vibrates in a loop
  void StopLoopVibrate();

  void OnFrame() override;
  void OnDisable() override;

 private:
  bool isLoop_ = false;
  float interval_ = 0;
  float t_ = 0;  // seconds since the last vibration
};
