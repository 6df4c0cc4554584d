// Components on the player: the stun and the lost load after a dinosaur's hit, and the shield against hits.
#pragma once

#include "framework/engine_names.h"

class BackCarrierManager;
class Src_BaseRoleControl;

// Knocks the player back and down. While this component exists, another hit has no effect.
class FightCom_Stun : public Component {
 public:
  FightCom_Stun* SetRole(Src_BaseRoleControl* role);
  FightCom_Stun* SetEnemyPos(Vec3 position);
  FightCom_Stun* SetStunDuration(float seconds);

  void OnStart() override;

 private:
  Routine LieDown();
  Routine FlyBack();

  Ref<Src_BaseRoleControl> _role;
  Vec3 _enemyPos{};
  float _stunDuration = 0;
};

// Scatters the player's load from the top down. Meanwhile the player picks nothing up.
class SpecLevelImpact : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Routine DropLoad(Ref<BackCarrierManager> carrier);

  Ref<SceneObject> collector_;
};

// Shows a shield around the player while a boost protects against hits.
class PlayerAttributeFx : public Component {
 public:
  static bool IsShielded();

  Ref<SceneObject> _effectOnRole;

  void OnStart() override;
  void OnFrame() override { _effectOnRole->SetActive(IsShielded()); }
};
