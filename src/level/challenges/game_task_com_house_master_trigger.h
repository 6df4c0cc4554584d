#pragma once

#include "engine/routines/tween.h"
#include "framework/engine_names.h"

namespace engine {
class Animator;
}

// Added to the owner of the house. It makes the player walk up to the owner, and then starts the level.
// Whenever the player is near, the owner waves and says what to do.
class GameTaskCom_HouseMasterTrigger : public Component {
 public:
  void OnStart() override;
  void OnDisable() override;  // also removes the speech bubble
  void GoHome();

 private:
  bool IsPlayerNear() const;
  Routine CheckGetControllToPlayer();  // walks the player up to the owner, then starts the challenge
  Routine CheckCloseToPlayer();        // waves and speaks whenever the player is near
  Routine FaceToPlayer();
  Routine TurnTo(bool toPlayer);  // to the player, or else to the camera

  Ref<engine::Animator> _animator;
  RoutineHandle _coro_factToPlayer;
  Vec3 home_{};  // where the owner stands after the greeting
  engine::Tween wayHome_;
};
