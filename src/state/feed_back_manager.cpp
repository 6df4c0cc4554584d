/*
 * Gives the player feedback: each call that starts a sound, vibration or music checks its setting
 * and then hands over to Audio or VibrateManager. The calls that stop a loop check no setting, so
 * a loop can still be ended after its setting has been switched off. VibrateManager times its own
 * loop in OnFrame.
 */
#include "state/feed_back_manager.h"

#include "engine/assets/describe.h"
#include "framework/tessel/audio.h"
#include "sdk/orb.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

namespace {
constexpr float kLoopVibrateSeconds = 0.3f;
}

DESCRIBED(FeedBackManager);
DESCRIBED(VibrateManager);

void FeedBackManager::ClickBtn() { OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().按钮点击); }

void FeedBackManager::OneShot_PlaySound(const Clip& clip) {
  if (GameData::isSoundOn) Audio::PlaySound(clip);
}

void FeedBackManager::OneShot_Vibrate() {
  if (GameData::isVibrateOn) VibrateManager::Instance()->VibrateDefault();
}

void FeedBackManager::OneShot_PlaySoundAndVibrate(const Clip& clip) {
  OneShot_PlaySound(clip);
  OneShot_Vibrate();
}

void FeedBackManager::Loop_Vibrate() {
  if (GameData::isVibrateOn) VibrateManager::Instance()->PlayLoopVibrate(kLoopVibrateSeconds);
}

void FeedBackManager::StopLoop_Vibrate() {
  if (VibrateManager* vibration = VibrateManager::Instance())  // null while the game quits
    vibration->StopLoopVibrate();
}

void FeedBackManager::Loop_BGM(const Clip& clip) {
  if (GameData::isMusicOn) Audio::PlayBGM(clip);
}

void FeedBackManager::StopLoop_BGM() { Audio::ClearBGM(); }
void FeedBackManager::SetMute_BGM(bool mute) { Audio::SetMuteBGM(mute); }

void VibrateManager::VibrateDefault() { Orb::VibrateShort(); }

void VibrateManager::PlayLoopVibrate(float interval) {
  if (std::exchange(isLoop_, true)) return;
  interval_ = t_ = interval;  // so that the first vibration starts at once
}

void VibrateManager::StopLoopVibrate() { isLoop_ = false; }
// Without this, the loop would carry on when the component is enabled again.
void VibrateManager::OnDisable() { StopLoopVibrate(); }

void VibrateManager::OnFrame() {
  if (!isLoop_) return;
  t_ += Time::FrameSeconds();
  if (t_ < interval_) return;
  // Starting again from zero, rather than subtracting the interval, means that one long frame
  // causes a single vibration and no burst after it.
  t_ = 0;
  VibrateDefault();
}
