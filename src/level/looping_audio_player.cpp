/*
 * Makes looping sounds for the level and keeps the vibration in step with them. ForWork puts the
 * sound under the step layer, so that it goes when the level is cleared. SetDampAndDis turns a
 * sound into a positional one and moves the listener to the player.
 */
#include "level/looping_audio_player.h"

#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/tables/new_config.h"

namespace {
constexpr float kFromAllAround = 180;
}

void ListenFromPlayer() {
  // Before a player exists this does nothing, and the listener stays where it was.
  Src_PlayerControl* player = PlayManager::instance ? PlayManager::instance->player.Get() : nullptr;
  if (player) ListenFrom(player->Object());
}

LoopingAudioPlayer* LoopingAudioPlayer::ForWork(std::shared_ptr<engine::AudioClip> clip) {
  auto* loop = InstanceManager::CreateObj(kTemplate, LayerManager::Instance()->StepTempLayer)
                   ->Need<LoopingAudioPlayer>();
  loop->InitClip(std::move(clip));
  return loop;
}

void LoopingAudioPlayer::PlayAndVibrate(bool play) {
  Play(play);
  // Compares with what the source really does, not with `play`, so a sound that didn't start
  // causes no vibration. Repeated calls with the same value send a single start or stop.
  if (vibrates_ == audioSource->IsPlaying()) return;
  vibrates_ = !vibrates_;
  if (vibrates_) {
    FeedBackManager::Instance()->Loop_Vibrate();
  } else {
    FeedBackManager::Instance()->StopLoop_Vibrate();
  }
}

// Also stops the vibration, which would go on if the player left in the middle of the work.
void LoopingAudioPlayer::OnDisable() {
  LoopingSound::OnDisable();
  if (vibrates_ && VibrateManager::Instance()) VibrateManager::Instance()->StopLoopVibrate();
  vibrates_ = false;
}

void LoopingAudioPlayer::SetDampAndDis(AudioType type) {
  ListenFromPlayer();
  const 音量衰减距离配置& reach = NewConfig::data_audioDisConfig();
  const bool isFountain = type == AudioType::FountainFlow;
  audioSource->spatialBlend = 1;
  audioSource->spread = kFromAllAround;
  audioSource->minDistance = isFountain ? reach.dis_FountainFlow_Min : reach.dis_DogBark_Min;
  audioSource->maxDistance = isFountain ? reach.dis_FountainFlow : reach.dis_DogBark;
}
DESCRIBED(LoopingAudioPlayer);
