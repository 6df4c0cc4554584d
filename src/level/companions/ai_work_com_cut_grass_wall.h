#pragma once

#include "level/companions/ai_work_com_base.h"

class AIOutCom_CutGrassWallSaw;
class AIOutCom_Supply;
struct OpenParams_CutGrass;

// Walks up to the hedge, then steers the cutter's head over the uncut cells while the charge lasts.
class AIWorkCom_CutGrassWall : public AIWorkCom_Base {
 public:
  AIWorkCom_CutGrassWall* SetWorkTriggerArea(SceneObject* area);
  void AddFullElectricity();

  void DoWork() override;
  void StopWork() override;
  Vec3 WorkPos() override;
  void Working() override;  // moves the head, not the role

  Vec3 workTriggerAreaPos() const { return _workTriggerAreaTs->Position(); }

  float originElectricity = 0;
  float currElectricity = 0;

  void OnStart() override;
  void OnDestroy() override;

 private:
  Routine CutWall();
  bool CutOn();  // cuts for one frame; returns false once the charge is used up or all is cut
  void EndCut();
  void SetSupply(float percent);
  Ref<SceneObject> Head() const;

  Ref<SceneObject> _workTriggerAreaTs;
  RoutineHandle cutWall_;
  Ref<AIOutCom_CutGrassWallSaw> _aiOutCom_saw;
  std::shared_ptr<OpenParams_CutGrass> _op;
  Ref<AIOutCom_Supply> _aiOutCom_supply;
};
