/*
 * Chooses where each kind of worker goes next and how long it stays. The common work only supplies
 * a cell and leaves walking and skipping to the base class, whereas the object work runs its own
 * routine. The dogs keep u_workPos until their act is over and then clear it, which makes the next
 * call draw another cell. While a dog acts, a marker component on it holds back one kind of errand
 * in Com_AI.
 */
#include "level/companions/ai_works.h"

#include "characters/staff_ai_base.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/ai_signals.h"
#include "level/companions/com_ai.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/src_player_control.h"

namespace {
constexpr int kCellSearchRadius = 2;
constexpr int kConeAheadDegrees = 135;
constexpr float kConeLength = 1000;
constexpr int kBlockedCallsToGiveUp = 20;
constexpr float kWaterSeconds = 1;
constexpr float kDigSeconds = 1.1f;
}  // namespace

Vec3 AIWorkCom_Common::WorkPos() {
  const Vec3 here = RolePosition();
  std::optional<Vec3> nearest;
  for (const auto& grid : _judgeCellList) {
    const Vec3 cell = grid->GetClosestPos_New(here, _dic_hardPos, kCellSearchRadius);
    if (cell != kZero && (!nearest || Distance(cell, here) < Distance(*nearest, here))) nearest = cell;
  }
  // If nothing is found while work remains, the role's own position counts as reached at once, and
  // the base class sends it on a run-up.
  return nearest.value_or(here);
}

void AIWorkCom_FindObj::DoWork() {
  if (!fetch_) fetch_ = StartRoutine(Fetch());
}

void AIWorkCom_FindObj::StopWork() {
  fetch_.Stop();
  fetch_ = {};
}

Routine AIWorkCom_FindObj::Fetch() {
  const std::shared_ptr<JudgeInteractionUseObj> things = _judgeObjList.front();
  while (things->IsHaveUnInteractedObj()) {
    // A role with AIOutCom_Hand leaves its place on the list and may draw it again. Without a
    // wait, this loop could then turn endlessly within one frame.
    co_await NextFrame();
    co_await NextFrame();
    const Ref<SceneObject> thing = things->GetRandomRangeObj(
        RolePosition(), Object()->Forward(), kConeAheadDegrees, /*useList2=*/true, kConeLength);
    if (!thing) break;  // somebody else took the last one meanwhile
    while (thing && things->IsHaveObj(thing)) {
      Planner()->GoToTargetPosition(thing->Position());
      if (GroundDistanceTo(thing->Position()) <= kArrivalDistance) {
        // A role that carries goods may arrive with empty hands. The place then still needs work, so it stays
        // on the list until the step removes it.
        if (!Get<AIOutCom_Hand>()) things->RemoveObj(thing);
        break;
      }
      co_await NextFrame();
    }
  }
  isAllInteracted = AllInteracted();
}

Vec3 AIWorkCom_DogBase::WorkPos() {
  Vec3 cell = kZero;
  for (const auto& grid : _judgeCellList) {
    if (const Vec3 drawn = grid->RandomNotInteractivePos(); drawn != kZero) cell = drawn;
  }
  return cell;
}

void AIWorkCom_DogBase::ChooseCellIfNone() {
  if (u_workPos == kZero) ChooseWorkPos();
}

bool AIWorkCom_DogBase::ActUntil(float seconds) {
  // Runs once per selection, so each call counts four frames. With frames of 0.02 seconds a call
  // adds 0.08, and a limit of 1 second is passed on the 13th call.
  actSeconds_ += Com_AI::SelectionSeconds();
  if (actSeconds_ <= seconds) return false;
  actSeconds_ = 0;
  isActing_ = false;
  u_workPos = kZero;
  Animation().DoAni_Common();
  return true;
}

AICom_DogAniBehaviour& AIWorkCom_DogBase::Animation() const { return *Need<AICom_DogAniBehaviour>(); }

void AIWorkCom_DogWater::Working() {
  ChooseCellIfNone();
  if (isAllInteracted) return;
  if (!isActing_ && WalkToCell()) {
    isActing_ = true;
    BeginAct();
    Object()->GetOrAdd<AIInterruptCom_Supply>();
  }
  if (isActing_ && ActUntil(kWaterSeconds)) Destroy(Get<AIInterruptCom_Supply>());
  _lastPos = RolePosition();
}

bool AIWorkCom_DogWater::WalkToCell() {
  if (GroundDistanceTo(u_workPos) <= kArrivalDistance) return true;
  Planner()->GoToTargetPosition(u_workPos);
  if (!engine::SamePosition(RolePosition(), _lastPos)) {
    _canNotMoveNum = 0;
    return false;
  }
  ++_canNotMoveNum;
  NoteBlocked(_canNotMoveNum);
  if (_canNotMoveNum < kBlockedCallsToGiveUp) return false;
  _canNotMoveNum = 0;
  // After 20 calls without movement, the dog acts where it stands. That also frees it from the
  // cell, because ActUntil clears the target.
  return true;
}

void AIWorkCom_DogPolish::BeginAct() { Animation().DoAni_Polish(); }
void AIWorkCom_DogAddGrass::BeginAct() { Animation().DoAni_AddGrass(); }

void AIWorkCom_DogShovel::Working() {
  ChooseCellIfNone();
  if (isAllInteracted) return;
  Planner()->GoToTargetPosition(u_workPos);
  // No distance is measured here: standing still counts as arrival.
  if (role->isMoving()) {
    isActing_ = false;
  } else if (!isActing_) {
    isActing_ = true;
    Animation().DoAni_Dig();
    Object()->GetOrAdd<AIInterruptCom_CleanBag>();  // it may still exist after an interrupted dig
  } else if (ActUntil(kDigSeconds)) {
    Destroy(Get<AIInterruptCom_CleanBag>());
  }
}
