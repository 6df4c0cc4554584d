#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class StaffAIBase;
class StaffAnimatorController;
class StaffMoveController;

// Walks a character to the points that it is told, and keeps its animation in step.
class StaffAIMove : public Component {
 public:
  bool IsHug = false, IsWave = false, IsTalk = false;  // the first that is set replaces walking and standing

  StaffAIMove* Init(ESex sex);
  void SetDestination(Vec3 target);
  void SetActive(bool active);  // the planner's agent
  StaffAIMove* SetAgentTypeId(int id);
  StaffAIMove* SetAgentParams(float radius, float height);  // the capsule too
  StaffAIMove* SetSpeed(float speed);

  bool IsMoving() const;
  Ref<StaffAIBase> aiBase() const;
  StaffAnimatorController* animateCtr() const;

  void OnWake() override;
  void OnFrame() override;

 private:
  Ref<StaffMoveController> _moveCtr;
  Ref<StaffAIBase> _aiBase;
  Ref<StaffAnimatorController> _npcAni;
  ESex _sex = ESex::男;
};
