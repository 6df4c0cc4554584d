#pragma once

#include "level/work/grass/grass_step.h"

class Src_RoleCutGrassWall;
class View_Wall_Greenhold;

// Trimming the hedge. A worker who stands still in front of the hedge puts the cutter on it, and steers the
// cutter until the worker takes it down or the charge runs out.
class Step_CutGrassWall : public GrassStep {
 public:
  static GrassWork Work();
  static void Furnish(HouseGeneractor& builder, SceneObject* hedge);
  static void ShowDone(SceneObject* hedge);

  Ref<View_Wall_Greenhold> view_wall;  // null once the finish button has been pressed

  Bounds Face() const;  // the front of the hedge, which the cells cover
  void ShowBackButton(bool shown);
  void ShowStandingBar() const;
  void ReturnToMoveBehaviour();
  // If `isTrigger` is set, sparks fly from `flyTargetPos`.
  void RecoverPower(Src_BaseRoleControl* role, Vec3 flyTargetPos, bool isTrigger);

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  void UpgradeCapacity() override;
  void SetPauseRoleControl(bool inControl) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void GameSuccess() override;
  void OnDestroy() override;

 private:
  void LayGrid();
  void UpdateTools() override;
  void Recharge(Src_BaseRoleControl* role, Vec3 station) override {
    RecoverPower(role, station, /*isTrigger=*/true);
  }
  Src_RoleCutGrassWall& PlayersCutter() const;
  Routine IEnum_CheckArrow();
  Vec3 PlaceOfRest() const;
};
