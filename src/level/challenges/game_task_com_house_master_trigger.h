#pragma once

#include "framework/engine_names.h"

namespace engine {
class Animator;
}

// On the owner of the client's house. He has the player walked up to him once, which starts the level, and
// waves and says what he wants whenever the player is near.
class GameTaskCom_HouseMasterTrigger : public Component {
 public:
  void OnStart() override;

 private:
  bool IsPlayerNear() const;
  Routine CheckGetControllToPlayer();
  Routine CheckCloseToPlayer();
  Routine FaceToPlayer();

  Ref<engine::Animator> _animator;
  RoutineHandle _coro_factToPlayer;
};
