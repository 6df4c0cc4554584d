#pragma once

#include "engine/routines/tween.h"
#include "framework/engine_names.h"

namespace engine {
class Animator;
}

// On the owner of the client's house. He has the player walked up to him once, which starts the level, and
// waves and says what he wants whenever the player is near.
class GameTaskCom_HouseMasterTrigger : public Component {
 public:
  void OnStart() override;
  void OnDisable() override;  // he has said his last
  void GoHome();

 private:
  bool IsPlayerNear() const;
  Routine CheckGetControllToPlayer();
  Routine CheckCloseToPlayer();
  Routine FaceToPlayer();
  Routine TurnTo(bool player);  // or else to the camera

  Ref<engine::Animator> _animator;
  RoutineHandle _coro_factToPlayer;
  Vec3 home_{};  // where he is when nobody visits
  engine::Tween wayHome_;
};
