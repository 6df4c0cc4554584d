#pragma once

#include "level/companions/ai_com_behaviour_base.h"
#include "level/companions/ai_step_handler.h"

// Leads a role from one work position to the next, unless a check (see ai_checks.h) sends it elsewhere. The
// role's tool does the actual work.
class AIWorkCom_Base : public AICom_BehaviourBase {
 public:
  AIWorkCom_Base* SetJudgeInteractionUseCellList(CellJudges judges);  // call one of these two, never both
  AIWorkCom_Base* SetJudgeInteractionUseObjList(ObjJudges judges);

  virtual void DoWork() = 0;  // called whenever Com_AI selects the work
  virtual void StopWork() = 0;
  virtual Vec3 WorkPos() = 0;  // chooses the next position, perhaps at random; may be zero if none is left
  virtual void Working();      // walks from work position to work position
  bool AllInteracted() const;

  bool isAllInteracted = false;  // once this is set, Com_AI destroys the component
  bool isWorking = false;        // while set, the role isn't called away for loose pieces

  void OnWake() override;
  void OnFrame() override;

 protected:
  void ChooseWorkPos();

  CellJudges _judgeCellList;
  ObjJudges _judgeObjList;
  std::vector<Vec3> _dic_hardPos;  // positions to skip: reached without effect, or out of reach
  Vec3 u_workPos{};                // if it is zero, dogs and the hedge cutter choose a new one
  bool _isWorkPosChanged = true;   // a new work position is needed

 private:
  bool HasReachedWorkPos() const;
  void SkipWorkPos();
  Vec3 RunUpPos() const;

  float u_timeNum = 0;  // seconds since ChooseWorkPos, but only every fourth frame is counted
  float secondsSinceSkip_ = 0;
};
