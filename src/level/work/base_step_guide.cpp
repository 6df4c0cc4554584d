// Decides where a step's guide arrow points.
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"
#include "level/work/idle_guide.h"

namespace {

// The judges are in the order of the work, so the number of finished judges is the index of the current one.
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
  return GuideIdlePlayer(
      this, [this, judges] { return NeededPlace(judges); }, [this, judges] { return WorkLeft(judges); });
}

std::optional<size_t> BaseStepClass::CurrentJudge(Judges judges) const {
  return judges == Judges::Cells ? IndexAtWork(stepJudgeInteractionUseCellList)
                                 : IndexAtWork(stepJudgeInteractionUseObjList);
}

std::optional<Vec3> BaseStepClass::NeededPlace(Judges judges) {
  const BackCarrierManager* carrier = BackCarrierManagerDic.Get(Ref<Src_BaseRoleControl>(player));
  if (carrier && carrier->IsFull()) return PlaceOfCan(judges == Judges::Cells);
  if (CurrentJudge(judges)) return {};
  if (!isAllWorked_) Log("全部桩点或物体已经全部达成");
  isAllWorked_ = true;
  if (!dropItemContainerTs) return _v;  // no pieces to point at, so the arrow stays
  return dropItemContainerTs->ChildCount() > 0 ? dropItemContainerTs->NeedChild(0)->Position()
                                               : PlaceOfCan(/*nearest=*/false);
}

// Asking the current judge for open work also updates its isAllInteracted(), on which CurrentJudge relies.
std::optional<Vec3> BaseStepClass::WorkLeft(Judges judges) {
  const Vec3 from = player->Object()->Position();
  const size_t index = CurrentJudge(judges).value_or(0);
  if (judges == Judges::Cells) {
    JudgeInteractionUseCell& judge = *stepJudgeInteractionUseCellList.at(index);
    if (judge.IsAllInteracted()) return kZero;  // hides the arrow
    return judge.GetClosestPos(from);
  }
  JudgeInteractionUseObj& judge = *stepJudgeInteractionUseObjList.at(index);
  if (!judge.IsHaveUnInteractedObj()) return {};  // the arrow stays as it is
  return judge.GetNearestObj(from)->Position();
}

Vec3 BaseStepClass::PlaceOfCan(bool nearest) const {
  const std::vector<Vec3>& cans = gardenLogic->allGarbageBarrelPos;
  if (!nearest || cans.empty()) return gardenLogic->currGabageBarrelAreaTs->Position();
  const Vec3 from = player->Object()->Position();
  return *std::ranges::min_element(cans, {}, [&](Vec3 can) { return Length(Flat(can - from)); });
}
