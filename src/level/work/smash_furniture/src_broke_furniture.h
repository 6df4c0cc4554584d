#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;
class Step_BrokeFurniture;

// A piece of old furniture. Hits take it through several stages of damage, each of which throws out debris.
// Its children are the models of the stages, the templates of the debris, and its trigger.
class Src_BrokeFurniture : public Component {
 public:
  void Init(SceneObject* parentTrans, Step_BrokeFurniture* step, int room);  // `parentTrans` gets the debris

  void SelfOnTriggerEnter(Src_BaseRoleControl* role);  // the role swings whenever it faces the piece
  void SelfOnTriggerExit(Src_BaseRoleControl* role);
  bool IsHitBy(Src_BaseRoleControl* role) const;
  void HitModel(const Src_BaseRoleControl* role);

  int MaxBrokeCount() const { return static_cast<int>(m_fallCountList.size()); }
  int CurHitCount() const { return curHitCount; }
  bool IsBrokeOver() const { return curHitCount >= MaxBrokeCount(); }
  int FallTotalCount() const { return CountFromStage(0); }
  int UnthrownCount() const { return CountFromStage(curHitCount); }

 private:
  int CountFromStage(int stage) const;
  Routine HitModelUpdate(Ref<Src_BaseRoleControl> role);
  void ShowParticle(Src_BaseRoleControl* role);
  void BreakStage();
  void FallModel();
  void UpdateModel();
  void Flinch() const;
  void GiveWay();

  Ref<Step_BrokeFurniture> m_step;
  int roomId = 0;
  Ref<SceneObject> furnitureRootTrans, fallRootTrans, addToolsTriggerObj;
  Ref<SceneObject> fallParentRootTrans;
  std::vector<int> m_fallCountList;  // pieces of debris for each stage
  int curHitCount = 0;               // stages broken so far
  float curHitProgress = 0;          // the next stage breaks at 1
  Ref<SceneObject> curShowModelObj;
  Vec3 initScale = kOne;
  OrderedMap<Ref<Src_BaseRoleControl>, RoutineHandle> m_curRoleDic;  // the routine of each role that swings
  // The routines that hide the hammers' effects.
  OrderedMap<Ref<Src_BaseRoleControl>, RoutineHandle> m_curRoleYanDic;
};
