/*
 * Plays the sounds that animation clips ask for, in two ways. AnimationEvent sends its clips
 * through FeedBackManager, and opening a chest also vibrates. AnimationEvent_Dino plays on an
 * audio source of its own, which OnStart creates, so its sounds can fade with distance. OnStart
 * therefore has to run before the first step or roar, and the two Describe functions register the
 * methods under the names that clips use.
 */
#include "level/roles/animation_event.h"

#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "level/looping_audio_player.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

const 游戏音效表& Sounds() { return NewConfig::data_GamePlayAudios(); }
void Play(const FeedBackManager::Clip& clip) { FeedBackManager::Instance()->OneShot_PlaySound(clip); }

// Gives the distance that OnStart uses as the source's maxDistance, so each kind of dinosaur can
// be heard from a different distance.
float ReachOf(DinosourType kind) {
  const 音量衰减距离配置& reach = NewConfig::data_audioDisConfig();
  switch (kind) {
    case DinosourType::Trex:
      return reach.dis_Trex;
    case DinosourType::Raptor:
      return reach.dis_Raptor;
    case DinosourType::Triceratops:
      return reach.dis_Triceratops;
    case DinosourType::Stegosaurus:
      return reach.dis_Stegosaurus;
    // Brontosaurus shares the return below the switch, which also gives a value outside the enum a
    // distance.
    case DinosourType::Brontosaurus:
      break;
  }
  return reach.dis_Brontosaurus;
}

}  // namespace

void AnimationEvent::Box_Idle() { Play(Sounds().宝箱待机); }
void AnimationEvent::Box_Open() {
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(Sounds().宝箱开启);
}
void AnimationEvent::TimeMission_Success() { Play(Sounds().房主任务完成); }
void AnimationEvent::TimeMission_Fail() { Play(Sounds().房主任务失败); }
void AnimationEvent::StampDown() { Play(Sounds().故事成就_finished敲章); }
void AnimationEvent::FlowerFlat() { Play(Sounds().房主任务_花被踩扁); }

void AnimationEvent::Describe(Type<AnimationEvent>& type) {
  // Clips refer to these methods by name, so renaming one means changing the clips that call it as
  // well.
  type.Calls<&AnimationEvent::Box_Idle, &AnimationEvent::Box_Open, &AnimationEvent::TimeMission_Success,
             &AnimationEvent::TimeMission_Fail, &AnimationEvent::StampDown, &AnimationEvent::FlowerFlat>();
}
DESCRIBED(AnimationEvent);

// The source is set up once, from the kind chosen at this moment. Changing dinosourType later has
// no effect on the reach.
void AnimationEvent_Dino::OnStart() {
  ListenFromPlayer();
  _audioSource = Add<engine::AudioSource>();
  // Fully spatial: at 0 the sound would be equally loud everywhere and the two distances below
  // would not matter.
  _audioSource->spatialBlend = 1;
  _audioSource->minDistance = NewConfig::data_audioDisConfig().dis_Dino_Min;
  _audioSource->maxDistance = ReachOf(dinosourType);
}

void AnimationEvent_Dino::DinoPace_Common() { _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_脚本声_通用); }
void AnimationEvent_Dino::DinoRoar_Trex() { _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_吼声_霸王龙); }
void AnimationEvent_Dino::DinoRoar_Raptor() { _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_吼声_迅猛龙); }
void AnimationEvent_Dino::DinoRoar_Triceratops() {
  _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_吼声_三角龙);
}
void AnimationEvent_Dino::DinoRoar_Stegosaurus() {
  _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_吼声_剑龙);
}
void AnimationEvent_Dino::DinoRoar_Rontosaurus() {
  _audioSource->PlayOneShot(Sounds().特殊任务_恐龙_吼声_雷龙);
}

void AnimationEvent_Dino::Describe(Type<AnimationEvent_Dino>& type) {
  type.Fields<&AnimationEvent_Dino::dinosourType>();
  type.Calls<&AnimationEvent_Dino::DinoPace_Common, &AnimationEvent_Dino::DinoRoar_Trex,
             &AnimationEvent_Dino::DinoRoar_Raptor, &AnimationEvent_Dino::DinoRoar_Triceratops,
             &AnimationEvent_Dino::DinoRoar_Stegosaurus, &AnimationEvent_Dino::DinoRoar_Rontosaurus>();
}
DESCRIBED(AnimationEvent_Dino);
