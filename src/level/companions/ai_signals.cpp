/*
 * Halts a companion that is disturbing a sleeper, and triggers a throw for a role that is already
 * beside the can. The first component stops the planner when it is added and again in each frame,
 * and starts it when it is destroyed. The second stores a role, an action and whether the role is
 * inside the area, all set by other code before TryThrowInArea can throw.
 */
#include "level/companions/ai_signals.h"

#include "characters/staff_ai_base.h"
#include "level/challenges/game_task_sleep_man.h"
#include "level/roles/src_base_role_control.h"

AIInterruptCom_SleepMan90* AIInterruptCom_SleepMan90::SetBal(GameTaskObjCom_SleepMan* com) {
  _com = com;
  return this;
}

void AIInterruptCom_SleepMan90::OnWake() {
  StaffAIBase* planner = Get<StaffAIBase>();
  if (!planner) return;
  planner->GoToTargetPosition(Object()->Position());
  planner->StopMove();
}

void AIInterruptCom_SleepMan90::OnFrame() {
  if (StaffAIBase* planner = Get<StaffAIBase>())
    planner->StopMove();  // in every frame, because laying or throwing a piece makes the role walk on
  percent = _com ? _com->wakePercent : 0;
  // Without a _com, percent is 0 and the component removes itself in its first frame, so SetBal
  // has to be called before that.
  if (percent <= 0 || percent >= GameTaskObjCom_SleepMan::kAwakePercent) Destroy(this);
}

void AIInterruptCom_SleepMan90::OnDestroy() {
  if (StaffAIBase* planner = Get<StaffAIBase>()) planner->StartMove();
}

AIOutCom_TriggerThrow* AIOutCom_TriggerThrow::SetRole(Src_BaseRoleControl* role) {
  _role = role;
  return this;
}

AIOutCom_TriggerThrow* AIOutCom_TriggerThrow::SetThrowAction_SinglePos(ThrowAction_SinglePo action) {
  _actionThrow_singlePos = std::move(action);
  return this;
}

AIOutCom_TriggerThrow* AIOutCom_TriggerThrow::SetThrowAction_MulPos(ThrowAction_MulPos action) {
  _actionThrow_mulPos = std::move(action);
  return this;
}

void AIOutCom_TriggerThrow::SetInArea(bool inside) {
  _isInArea = inside;
  Log("SetInArea  role:", HolderName(), " isInArea:", _isInArea);
}

void AIOutCom_TriggerThrow::TryThrowInArea() {
  Log("TryThrowInArea", HolderName(), " isInArea:", _isInArea);
  if (!_isInArea) return;
  // If both actions are set, only this one runs. The other gets a null can, because no trigger
  // event has supplied one.
  if (_actionThrow_singlePos) {
    _actionThrow_singlePos(_role, true);
  } else if (_actionThrow_mulPos) {
    _actionThrow_mulPos(_role, true, nullptr);
  }
}

std::string_view AIOutCom_TriggerThrow::HolderName() const {
  const SceneObject* parent = Object()->Parent();
  return (parent ? parent : Object())->name;
}
