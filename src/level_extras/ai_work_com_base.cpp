/*
 * Sends a worker from one work position to the next. Working asks ChooseWorkPos for a target when
 * the last one was skipped or took too long, then steers the planner there. Once the worker is
 * near or can't move, SkipWorkPos remembers the position and asks WorkPos for another. OnFrame
 * forgets the remembered positions some seconds after the last skip.
 */
#include "level_extras/ai_work_com_base.h"

#include "level/judge_interaction_use_cell.h"
#include "level/judge_interaction_use_obj.h"
#include "staff/house/staff_ai_base.h"

namespace {
constexpr float kReachedDistance = 0.5f;
constexpr float kLongestWalk = 100;
constexpr float kSkipSeconds = 5;
constexpr size_t kMostSkipped = 512;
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
  // Empty lists count as finished, because all_of and none_of are both true for them.
  return std::ranges::all_of(_judgeCellList, &JudgeInteractionUseCell::IsAllInteracted) &&
         std::ranges::none_of(_judgeObjList, &JudgeInteractionUseObj::IsHaveUnInteractedObj);
}

void AIWorkCom_Base::OnWake() {
  AICom_BehaviourBase::OnWake();
  _dic_hardPos.reserve(kMostSkipped);
}

void AIWorkCom_Base::OnFrame() {
  secondsSinceSkip_ += Time::Frame();
  if (secondsSinceSkip_ >= kSkipSeconds) _dic_hardPos.clear();
}

void AIWorkCom_Base::ChooseWorkPos() {
  u_workPos = WorkPos();
  u_timeNum = 0;
  isAllInteracted = AllInteracted();
  _isWorkPosChanged = false;
}

void AIWorkCom_Base::Working() {
  if (_isWorkPosChanged || u_timeNum >= kLongestWalk) ChooseWorkPos();
  u_timeNum += Time::Frame();
  const bool isAsNearAsItGets = GroundDistanceTo(u_workPos) < kReachedDistance || Planner()->IsCanNotMove();
  // A remembered position isn't skipped again, so the worker stays with it until the list is
  // cleared or the walk time runs out.
  if (isAsNearAsItGets && std::ranges::count(_dic_hardPos, u_workPos) == 0) SkipWorkPos();
  Planner()->GoToTargetPosition(u_workPos);
}

void AIWorkCom_Base::SkipWorkPos() {
  if (_dic_hardPos.size() >= kMostSkipped) _dic_hardPos.clear();
  _dic_hardPos.push_back(u_workPos);
  secondsSinceSkip_ = 0;
  u_workPos = WorkPos();
  _isWorkPosChanged = true;
}
