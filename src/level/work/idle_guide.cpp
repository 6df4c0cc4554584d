#include "level/work/idle_guide.h"

#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

constexpr float kFirstHintSeconds = 1;
constexpr float kIdleSeconds = 5;  // how long the player is idle before the arrow helps

std::optional<Vec3> NearestCell(const BaseStepClass& step) {
  return step.stepJudgeInteractionUseCellList.at(0)->GetClosestPos(step.player->Object()->Position());
}

}  // namespace

Routine GuideIdlePlayer(Ref<BaseStepClass> step, GuidePlace needed, GuidePlace work) {
  co_await Seconds(kFirstHintSeconds);
  bool wasNeeded = false;
  for (float idleSeconds = kIdleSeconds;; idleSeconds += Time::FrameSeconds()) {
    const std::optional<Vec3> neededPlace = needed();
    if (neededPlace) {
      step->_v = *neededPlace;
      idleSeconds = 0;
    } else if (step->player->playerMoveAndAnimatorController->isWorking || wasNeeded ||
               (!work && step->progressPart1 >= BaseStepClass::kHalf)) {
      // Hides the arrow: the player is working, has just done what was needed, or has done enough that the
      // remaining cells don't count.
      step->_v = kZero;
      idleSeconds = 0;
    } else if (idleSeconds >= kIdleSeconds) {
      if (const auto place = work ? work() : NearestCell(*step)) step->_v = *place;
      idleSeconds = 0;
    }
    wasNeeded = neededPlace.has_value();
    co_await NextFrame();
  }
}
