#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class StaffAIBase;
class StaffAnimatorController;
class StaffMoveController;

// Walks a character to given points, and plays the matching animation.
class StaffAIMove : public Component {
 public:
  // The first of these that is true decides the animation. If none is, the character walks or stands.
  bool IsHug = false, IsWave = false, IsTalk = false;

  StaffAIMove* Init(ESex sex);
  void SetDestination(Vec3 target);
  void SetActive(bool active);  // switches the path-finding agent on or off
  StaffAIMove* SetAgentTypeId(int id);
  StaffAIMove* SetAgentParams(float radius, float height);  // also sizes the capsule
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
