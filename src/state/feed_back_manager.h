#pragma once

#include "framework/engine_names.h"
#include "framework/vela/singleton.h"

namespace engine {
class AudioClip;
}

// All clicks, sounds, music and vibrations pass here, so that the player's settings hold.
// They are asked at the call: what was refused doesn't start when its switch is turned on.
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

// Vibrates whatever the settings say.
class VibrateManager : public SingletonBehaviour<VibrateManager> {
 public:
  void VibrateDefault();
  void PlayLoopVibrate(float interval);  // ignored while a loop runs
  void StopLoopVibrate();

  void OnFrame() override;
  void OnDisable() override;

 private:
  bool isLoop_ = false;
  float interval_ = 0;
  float t_ = 0;  // since the last vibration
};
