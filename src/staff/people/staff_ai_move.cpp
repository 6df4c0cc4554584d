/*
 * Moves a character along a path to a given point and picks its animation in each frame. OnWake
 * collects the three components that the other methods pass their work to, so it must run before
 * Init. SetDestination hands the target to the path-finding agent; from then on OnFrame lets the
 * agent steer the move controller.
 */
#include "staff/people/staff_ai_move.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/navigation/nav_surface.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_animator_controller.h"
#include "state/tables/staff_excel_config.h"

DESCRIBED(StaffAIMove);

void StaffAIMove::OnWake() {
  _aiBase = Object()->GetOrAdd<StaffAIBase>();
  _npcAni = Object()->GetOrAdd<StaffAnimatorController>();
  _moveCtr = Object()->GetOrAdd<StaffMoveController>();
  const Ref<StaffManager> hub = StaffManager::Instance();
  // The agent type must match that of the nav surface. Without a manager or a surface, the agent
  // keeps the type it has.
  if (hub && hub->navSurface) SetAgentTypeId(hub->navSurface->agentType);
}

StaffAIMove* StaffAIMove::Init(ESex sex) {
  const Meta配置& config = *StaffExcelConfig::metaConfig();
  _sex = sex;
  _npcAni->Init(sex)->SetAniSpeed(config.baseNpcMoveSpeed);
  _moveCtr->InitData(config.baseNpcMoveSpeed, config.baseNPCRotateSpeed);
  return this;
}

void StaffAIMove::SetDestination(Vec3 target) {
  // Wakes an agent that an earlier SetActive(false) has switched off.
  SetActive(true);
  _aiBase->GoToTargetPosition(target);
}

void StaffAIMove::SetActive(bool active) { _aiBase->SetActive(active); }

StaffAIMove* StaffAIMove::SetAgentTypeId(int id) {
  _aiBase->SetAgentTypeId(id);
  return this;
}

StaffAIMove* StaffAIMove::SetAgentParams(float radius, float height) {
  _aiBase->SetAgentParams(radius, height);
  _moveCtr->SetRadius(radius)->SetHeight(height);
  return this;
}

StaffAIMove* StaffAIMove::SetSpeed(float speed) {
  _moveCtr->SetMoveSpeed(speed);
  return this;
}

bool StaffAIMove::IsMoving() const { return _aiBase->IsMoving() && !_aiBase->IsCanNotMove(); }
Ref<StaffAIBase> StaffAIMove::aiBase() const { return _aiBase; }
StaffAnimatorController* StaffAIMove::animateCtr() const { return _npcAni; }

void StaffAIMove::OnFrame() {
  using enum ERoleAniStatus;
  // A blocked character doesn't count as moving, so it stands instead of walking on the spot. The
  // flags change only the animation: Steer runs below in either case.
  _npcAni->ChangeState(IsHug ? Hug : IsWave ? Wave : IsTalk ? Talk : IsMoving() ? Move : Idle, 1);
  _aiBase->Steer(_moveCtr);
}
