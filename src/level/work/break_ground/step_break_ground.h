#pragma once

#include "framework/debouncer.h"
#include "level/work/carrying_step.h"

class LoopingAudioPlayer;
struct OpenParams_NotGrass;

// Breaking up hard ground. Half of the progress is knocking the plates loose, the other half carrying the
// rubble to the can.
//
// In the garden's container for this work, the first child is the intact ground, shown on earlier days. The
// second has the plates as children, each with its rubble as a hidden first child. There may also be a child
// "dust", an effect for the hits.
class Step_BreakGround : public CarryingStep {
 public:
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container) {}  // nothing is left to show
  static void ShowWaiting(SceneObject* container);

  std::vector<Ref<SceneObject>> waitCleanTiles;
  std::shared_ptr<JudgeInteractionUseObj> m_judgeInteractionUseObj;
  int collectCount = 0;  // the plates knocked loose
  int throwCount() const { return throwGarbageNum; }

  Routine Crash(Ref<SceneObject> tile);  // breaks the plate into rubble that can't be collected

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  void UpgradeRoleAndToolCart() override;
  float GetProgress() override;
  void CleanTile(SceneObject* tile, Src_BaseRoleControl* role) override;
  void CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* piece) override;
  void CleanItems() override;
  void GameSuccess() override;

  void OnFrame() override;

 private:
  void InitGroundRbAndCollider();
  void InitCompanions();
  void Smash(SceneObject* tile);
  // Breaks the tile loose. A moment later, its rubble can be collected.
  Routine CheckTileSleep(Ref<SceneObject> tile, Ref<Src_BaseRoleControl> role);

  std::shared_ptr<OpenParams_NotGrass> _op;
  Ref<SceneObject> _touchedContainerTs;  // the parent of the rubble that nobody carries yet
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;
  Debouncer hammering_;  // for the sound of hammering
  Ref<SceneObject> dust_;
};
