#pragma once

#include "framework/engine_names.h"

namespace engine {
class AudioSource;
}  // namespace engine

// The animation clips of chests, challenges and flowers call these functions by name, to play sounds.
class AnimationEvent : public Component {
 public:
  void Box_Idle();
  void Box_Open();
  void TimeMission_Success();
  void TimeMission_Fail();
  void StampDown();
  void FlowerFlat();

  static void Describe(Type<AnimationEvent>& type);
};

enum class DinosourType { Trex, Raptor, Triceratops, Stegosaurus, Brontosaurus };
DESCRIBED_ENUM(DinosourType, Trex, Raptor, Triceratops, Stegosaurus, Brontosaurus)

// A dinosaur's steps and roars. They fade with distance from the player, and ignore the sound setting.
class AnimationEvent_Dino : public Component {
 public:
  using DinosourType = ::DinosourType;

  void DinoPace_Common();
  void DinoRoar_Trex();
  void DinoRoar_Raptor();
  void DinoRoar_Triceratops();
  void DinoRoar_Stegosaurus();
  void DinoRoar_Rontosaurus();

  DinosourType dinosourType = DinosourType::Trex;

  static void Describe(Type<AnimationEvent_Dino>& type);
  void OnStart() override;

 private:
  Ref<engine::AudioSource> _audioSource;
};
