#pragma once

#include "level/work/surface/painting_step.h"

class Src_RolePaint;

// Polishing a floor. Half of the progress is scrubbing, the other half pouring the dirty water into the can.
class Step_PaintLogic : public PaintingStep {
 public:
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container);
  static void ShowWaiting(SceneObject* container);

  static float HalfOfProgress(float shareOfFloor);  // 0 to kHalf; 98 % of the floor counts as all of it

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override;
  void SelfUpdate() override;
  void UpgradeCapacity() override;
  void UpgradeTools() override;
  void UpgradeRoleAndToolCart() override;
  void CleanItems() override;
  void GameSuccess() override;

 private:
  void LayGrid();
  void InitCompanions();
  Src_RolePaint* PlayersMop() const;  // null before InitRole
  bool MustPlayerPour() const;
  Routine IEnum_CheckArrow();
  void ArrowUpdateHandle();
};
