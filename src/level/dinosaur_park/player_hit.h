// What a dinosaur does to the player, and what protects him. All three are on his object.
#pragma once

#include "framework/engine_names.h"

class BackCarrierManager;
class Src_BaseRoleControl;

// He flies back and lies there. While it exists he can't be hit again.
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

// His load scatters from the top down, and he picks nothing up meanwhile.
class SpecLevelImpact : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Routine DropLoad(Ref<BackCarrierManager> carrier);

  Ref<SceneObject> collector_;
};

// The shield shows while the boost runs.
class PlayerAttributeFx : public Component {
 public:
  static bool IsShielded();

  Ref<SceneObject> _effectOnRole;

  void OnStart() override;
  void OnFrame() override { _effectOnRole->SetActive(IsShielded()); }
};
