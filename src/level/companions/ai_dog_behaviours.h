// Behaviours that only dogs have in a level.
#pragma once

#include <memory>
#include <string_view>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Material;
}  // namespace engine
class AIOutCom_Supply;
class Src_PlayerControl;

// Animates a dog that works with the player. The animations for running and resting start by themselves; any
// other one lasts until DoAni_Common.
class AICom_DogAniBehaviour : public Component {
 public:
  AICom_DogAniBehaviour* SetNoHideBones(bool keep);

  void DoAni_AddGrass();
  void DoAni_Polish();  // from now on the coat gets muddy as the water runs out
  void DoAni_SplashDirtyWater();
  void DoAni_Dig();
  void DoAni_Common();
  void StopCommonAnimator() { gait_ = Gait::Acting; }
  void SetWet(bool isWet);
  bool IsActing() const { return gait_ == Gait::Acting; }

  void OnStart() override;
  void OnFrame() override;

 private:
  enum class Gait { Acting, Undecided, Running, Idle };

  void Act(std::string_view state);
  void FollowWalk();
  void ShowSplash();
  void ShowMud(float dirt);

  Ref<engine::Animator> _animator;
  Ref<Src_PlayerControl> _role;
  std::shared_ptr<engine::Material> _mat;
  Color _originEmissionColor;
  Ref<AIOutCom_Supply> _aiOutCom_Supply;  // null if the day's work needs no water
  Ref<SceneObject> _effect_wet;
  Ref<SceneObject> bones_;
  bool _noHideBones = false;  // keeps the worker's body below the dog active, because it carries the tools
  Gait gait_ = Gait::Undecided;
  bool darkens_ = false;
};

// Used when the work is to fetch and lay things. The dog stays near the player, fetches only when the player
// does, and lays its piece once the player's hands are empty.
class AICom_DogCheckTilingFurniture : public Component {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  void OnTriggerEnter_Player(Collider* entered, SceneObject* player);

  float goGetTime = 0;  // seconds since the dog was allowed to fetch; 0 while it isn't allowed
};

// Added to the sleeping dog when it wakes up. For the rest of the level, the dog chases the player and barks.
// Other code only updates the player and the companions, so this component updates the dog's role.
class AICom_SleepDog : public Component {
 public:
  void OnStart() override;
  void OnPhysicsStep() override;

 private:
  void GetUp();
  Routine Chase();

  Ref<engine::Animator> _animator;
  Ref<Src_PlayerControl> _role;
};
