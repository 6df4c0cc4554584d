#pragma once

#include "level/work/grass/grass_step.h"

// Growing a lawn. Each worker waters it from a pack, which is refilled at the barrel.
class Step_AddGrassLand : public GrassStep {
 public:
  static GrassWork Work();
  static void Furnish(HouseGeneractor& builder, SceneObject* lawn);
  static void ShowDone(SceneObject* lawn);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override { return std::min(1.f, CutShare() / kCutEnough); }
  void SelfUpdate() override;
  void UpgradeCapacity() override;
  void CleanAllGrassRenderer() override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;

 private:
  void SowFlowers();
  void OpenFlowers();
  void ReportCapacity() override;
  Routine IEnum_CheckArrow();

  std::vector<Ref<SceneObject>> buds_;  // the flowers that wait for water
};
