#pragma once

#include "level/work/carrying_step.h"

class DustyFloor;
class LoopingAudioPlayer;

// Vacuuming garbage. Half of the progress is sucking the pieces up, the other half bringing the bags to the
// can.
class Step_CollectGarbage : public CarryingStep {
 public:
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container) {}  // nothing is left to show

  int totalCrashTileFragmentCount = 0;
  std::shared_ptr<JudgeInteractionUseObj> m_judgeInteractionUseObj;
  std::vector<Ref<SceneObject>> phyObjList;  // the pieces that workers have set in motion, the oldest first

  // Picks up the piece even if the bags are full.
  void ForceCollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role);

  // For rooms with hundreds of pieces. No level calls these.
  void InitBrokenTileFragment(std::vector<SceneObject*> pieces);  // skips pieces outside or in the doorway
  void SelfOnTriggerEnterRB(Collider* other, Src_BaseRoleControl* role);  // sets the piece in motion
  Routine UpdateWaitCollectedItem();  // freezes the pieces that have come to rest

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  void UpgradeRoleAndToolCart() override;
  float GetProgress() override;
  void SelfUpdate() override;
  void ArrowUpdate() override {}  // this work shows no arrow
  void CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) override;
  void RemoveFragment(SceneObject* piece) override;
  void RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs = nullptr) override;
  void CleanItems() override;
  void GameSuccess() override;

 private:
  static void ShowVacuum(const Src_BaseRoleControl& role);
  void Track(std::span<SceneObject* const> pieces);
  bool IsWaiting(const SceneObject* piece) const;
  void TakeFromFloor(SceneObject* piece);
  Routine CheckDropDownGarbage();  // for a while, removes pieces that have fallen out of the world
  void RunVacuums();
  void KeepJudgeComplete();

  Ref<DustyFloor> floor_;  // may be null
  Ref<LoopingAudioPlayer> suction_;
};

// The step 吸灰尘 (vacuuming dust). No day in the level table uses it, so it has no work of its own.
class Step_CollectDust : public BaseStepClass {};
