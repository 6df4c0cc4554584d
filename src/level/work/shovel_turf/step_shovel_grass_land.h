#pragma once

#include "level/work/grass/grass_step.h"

// Lifting old turf. Half of the progress is lifting it, the other half throwing it into the can. The rolls
// are only for show: what counts is the number of cells in each worker's bag.
class Step_ShovelGrassLand : public GrassStep {
 public:
  static GrassWork Work();
  float throwGarbagePercent = 0;  // 0 to 1

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override;
  void SelfFixedUpdate() override { GrassStep::UpdateTools(); }
  void CollectSceneObject(SceneObject* roll, Src_BaseRoleControl* role) override;
  void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs = nullptr) override;

 private:
  void UpdateTools() override;
  void ReportCapacity() override;
  Routine IEnum_CheckArrow();

  int thrownCells_ = 0;
};
