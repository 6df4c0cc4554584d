// Where a step's guide arrow points.
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

constexpr float kFirstHintSeconds = 1;
constexpr float kIdleSeconds = 5;  // without work, until the arrow helps

// The judges stand in working order, so the one at work comes after as many as are done.
template <class Judge>
std::optional<size_t> IndexAtWork(const std::vector<std::shared_ptr<Judge>>& judges) {
  const size_t done = std::ranges::count_if(judges, &Judge::isAllInteracted);
  return done < judges.size() ? std::optional(done) : std::nullopt;
}

}  // namespace

void BaseStepClass::TryGuideComplete(EGuideState state) {
  if (guideStateDic.Get(state)) return;
  for (const EGuideState each : {EGuideState::FirstWork, EGuideState::FirstRecovery})
    guideStateDic[each] = each == state;
}

Routine BaseStepClass::IEnum_CheckArrowCommon_Cell() { return GuideArrow(Judges::Cells); }
Routine BaseStepClass::IEnum_CheckArrowCommon_Obj() { return GuideArrow(Judges::Objects); }

Routine BaseStepClass::GuideArrow(Judges judges) {
  const bool toNearestCan = judges == Judges::Cells;
  co_await Seconds(kFirstHintSeconds);
  if (CurrentJudge(judges)) AimAtWork(judges, 0);

  float idleSeconds = 0;
  while (const std::optional<size_t> current = CurrentJudge(judges)) {
    while (IsPlayerFull()) {
      AimAtCan(toNearestCan);
      co_await NextFrame();
      if (!IsPlayerFull()) _v = kZero;
    }
    idleSeconds += Time::Frame();
    if (player->playerMoveAndAnimatorController->isWorking) {
      idleSeconds = 0;
      _v = kZero;
    } else if (idleSeconds >= kIdleSeconds) {
      idleSeconds = 0;
      AimAtWork(judges, *current);
    }
    co_await NextFrame();
  }

  Log("全部桩点或物体已经全部达成");
  while (true) {  // what is left is to pick up and carry away
    if (IsPlayerFull()) {
      AimAtCan(toNearestCan);
    } else if (dropItemContainerTs && dropItemContainerTs->ChildCount() > 0) {
      _v = dropItemContainerTs->NeedChild(0)->Position();
    } else if (dropItemContainerTs) {
      AimAtCan(false);
    }
    co_await NextFrame();
  }
}

std::optional<size_t> BaseStepClass::CurrentJudge(Judges judges) const {
  return judges == Judges::Cells ? IndexAtWork(stepJudgeInteractionUseCellList)
                                 : IndexAtWork(stepJudgeInteractionUseObjList);
}

// A judge only notes that it is done when it is asked.
void BaseStepClass::AimAtWork(Judges judges, size_t index) {
  const Vec3 from = player->Object()->Position();
  if (judges == Judges::Cells) {
    JudgeInteractionUseCell& judge = *stepJudgeInteractionUseCellList.at(index);
    _v = judge.IsAllInteracted() ? kZero : judge.GetClosestPos(from);
  } else if (JudgeInteractionUseObj& judge = *stepJudgeInteractionUseObjList.at(index);
             judge.IsHaveUnInteractedObj()) {
    _v = judge.GetNearestObj(from)->Position();
  }
}

void BaseStepClass::AimAtCan(bool nearest) {
  const std::vector<Vec3>& cans = gardenLogic->allGarbageBarrelPos;
  if (!nearest || cans.empty()) {
    _v = gardenLogic->currGabageBarrelAreaTs->Position();
    return;
  }
  const Vec3 from = player->Object()->Position();
  _v = *std::ranges::min_element(cans, {}, [&](Vec3 can) { return Length(Flat(can - from)); });
}

bool BaseStepClass::IsPlayerFull() const {
  BackCarrierManager* carrier = BackCarrierManagerDic.Get(Ref<Src_BaseRoleControl>(player));
  return carrier && carrier->IsFull();
}
