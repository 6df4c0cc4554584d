/*
 * Steers a role through repeated calls of Working: it picks a position through the derived class's
 * WorkPos, walks there and, once the role has arrived or is stuck, puts the position on a skip
 * list and picks another. Arrival finishes nothing by itself; the judges say when all is done.
 * Derived classes can pass the skip list to their searches.
 */
#include "level/companions/ai_work_com_base.h"

#include "characters/staff_ai_base.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"

namespace {
constexpr float kReachedDistance = 0.5f;
constexpr float kRunUpDistance = 1.8f;
constexpr float kLongestWalk = 100;
constexpr float kSkipSeconds = 5;
constexpr size_t kMaxSkipped = 512;
}  // namespace

AIWorkCom_Base* AIWorkCom_Base::SetJudgeInteractionUseCellList(CellJudges judges) {
  _judgeCellList = std::move(judges);
  return this;
}

AIWorkCom_Base* AIWorkCom_Base::SetJudgeInteractionUseObjList(ObjJudges judges) {
  _judgeObjList = std::move(judges);
  return this;
}

bool AIWorkCom_Base::AllInteracted() const {
  // Without any judges this is true, so such work counts as finished.
  return std::ranges::all_of(_judgeCellList, &JudgeInteractionUseCell::IsAllInteracted) &&
         std::ranges::none_of(_judgeObjList, &JudgeInteractionUseObj::IsHaveUnInteractedObj);
}

void AIWorkCom_Base::OnWake() {
  AICom_BehaviourBase::OnWake();
  _dic_hardPos.reserve(kMaxSkipped);
}

void AIWorkCom_Base::OnFrame() {
  secondsSinceSkip_ += Time::FrameSeconds();
  if (secondsSinceSkip_ >= kSkipSeconds) _dic_hardPos.clear();
}

void AIWorkCom_Base::ChooseWorkPos() {
  u_workPos = WorkPos();
  u_timeNum = 0;
  isAllInteracted = AllInteracted();
  _isWorkPosChanged = false;
}

void AIWorkCom_Base::Working() {
  if (_isWorkPosChanged || u_timeNum >= kLongestWalk || AllInteracted()) ChooseWorkPos();
  u_timeNum += Time::FrameSeconds();
  if (!isAllInteracted && (HasReachedWorkPos() || Planner()->IsCanNotMove())) SkipWorkPos();
  Planner()->GoToTargetPosition(u_workPos);
}

bool AIWorkCom_Base::HasReachedWorkPos() const { return GroundDistanceTo(u_workPos) < kReachedDistance; }

void AIWorkCom_Base::SkipWorkPos() {
  if (_dic_hardPos.size() >= kMaxSkipped) _dic_hardPos.clear();
  if (std::ranges::count(_dic_hardPos, u_workPos) == 0) _dic_hardPos.push_back(u_workPos);
  secondsSinceSkip_ = 0;
  u_workPos = WorkPos();
  // A new position at least 0.5 away leaves the flag set, so the next Working call goes through
  // ChooseWorkPos and restarts the time. A nearer one gives way to a run-up of 1.8, which must
  // stay the target until it is reached, hence the cleared flag.
  _isWorkPosChanged = !HasReachedWorkPos();
  if (!_isWorkPosChanged) u_workPos = RunUpPos();
}

// A tool works in front of its worker. If the next spot is under the worker's feet, the worker first walks a
// few steps away from it.
Vec3 AIWorkCom_Base::RunUpPos() const {
  const float turn = Planner()->IsCanNotMove() ? Random::Range(0.f, 360.f) : 0;
  return RolePosition() + Euler(0, turn, 0) * Object()->Forward() * kRunUpDistance;
}
