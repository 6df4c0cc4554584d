#pragma once

#include "level/work/base_step_class.h"

class CutGrassHandler_Electricity;
class CutGrassHandler_Progress;
class GrassObjGrid;
class Src_RoleCutGrassLand;
namespace engine {
class AudioSource;
}

// Mowing the lawn. Half of the progress is cutting, the other half carrying the stacks to the can.
class Step_CutGrassLand : public BaseStepClass {
 public:
  RoleTable<Src_RoleCutGrassLand> m_rolePaintDic;  // everybody but the dogs
  Ref<CutGrassHandler_Progress> handler_cutGrass;
  Ref<CutGrassHandler_Electricity> handler_electricity;

  const GrassObjGrid* grassObjs() const;  // only on a device that builds its grass by cells

  // With `isTrigger` the stacks are thrown into `garbageCanTs`, or into the carrier's own can; without, they
  // vanish on the spot.
  void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override;
  void SelfUpdate() override;
  void ArrowUpdate() override;
  void UpgradeCapacity() override;
  void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) override;
  void CollectSceneObject(SceneObject* stack, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* stack) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void GameSuccess() override;

 private:
  void LayGrids();
  void InitCutPlugin();
  void InitCompanions();
  BackCarrierManager* CarrierOf(Src_BaseRoleControl* role) const { return BackCarrierManagerDic.Get(role); }

  int levelDrop_ = 0;
  Ref<engine::AudioSource> idleMotor_;  // of the player's mower
};
