// Small components on a worker, through which the code for the day's work and a companion's AI communicate.
#pragma once

#include <functional>

#include "framework/engine_names.h"

class GameTaskObjCom_SleepMan;
class Src_BaseRoleControl;

// While one of these is on the role, Com_AI skips the check that it is named after.
class AIInterruptCom_CleanBag : public Component {};
class AIInterruptCom_Supply : public Component {};
class AIInterruptCom_Hand : public Component {};
class AIInterruptCom_Follow : public Component {};

// Stops a companion whose noise is waking the sleeping dog, until that dog is fast asleep again or wide
// awake.
class AIInterruptCom_SleepMan90 : public Component {
 public:
  AIInterruptCom_SleepMan90* SetBal(GameTaskObjCom_SleepMan* com);

  float percent = 0;

  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  Ref<GameTaskObjCom_SleepMan> _com;
};

class AIOutCom_Hand : public Component {
 public:
  void SetHandObjCount(int value) { handObjCount = value; }

  int handObjCount = 0;
};

// The role's supply of water, charge or whatever else the work uses up.
class AIOutCom_Supply : public Component {
 public:
  void SetSupplyPercent(float value) { supplyPercent = value; }
  bool isSupplyEmpty() const { return supplyPercent <= 0; }

  float supplyPercent = 1;  // what is left, 0 to 1
};

class AIOutCom_InTriggerArea : public Component {
 public:
  void SetInArea(bool value) { isInArea = value; }

  bool isInArea = false;
};

// Makes a role throw its load when its carrier becomes full beside the garbage can. The role is already
// inside the can's trigger then, so there is no trigger event.
class AIOutCom_TriggerThrow : public Component {
 public:
  using ThrowAction_SinglePo = std::function<void(Src_BaseRoleControl* role, bool isTrigger)>;
  using ThrowAction_MulPos = std::function<void(Src_BaseRoleControl* role, bool isTrigger, SceneObject* can)>;

  AIOutCom_TriggerThrow* SetRole(Src_BaseRoleControl* role);
  AIOutCom_TriggerThrow* SetThrowAction_SinglePos(ThrowAction_SinglePo action);
  AIOutCom_TriggerThrow* SetThrowAction_MulPos(ThrowAction_MulPos action);
  void SetInArea(bool inside);
  void TryThrowInArea();

 private:
  std::string_view HolderName() const;

  Ref<Src_BaseRoleControl> _role;
  bool _isInArea = false;
  ThrowAction_SinglePo _actionThrow_singlePos;
  ThrowAction_MulPos _actionThrow_mulPos;
};

class AIOutCom_CutGrassWallSaw : public Component {
 public:
  AIOutCom_CutGrassWallSaw* SetSawTs(SceneObject* head) {
    sawTs = head;
    return this;
  }

  Ref<SceneObject> sawTs;  // the moving head of the hedge cutter; null if there is none
};

// Ends the work of the role to which it is added.
class AIOutCom_WorkForceEnd : public Component {};
