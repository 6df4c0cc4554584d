#include "level/work/idle_guide.h"

#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

constexpr float kFirstHintSeconds = 1;
constexpr float kIdleSeconds = 5;  // without work, until the arrow helps

std::optional<Vec3> NearestCell(const BaseStepClass& step) {
  return step.stepJudgeInteractionUseCellList.at(0)->GetClosestPos(step.player->Object()->Position());
}

}  // namespace

Routine GuideIdlePlayer(Ref<BaseStepClass> step, IdleGuide guide) {
  co_await Seconds(kFirstHintSeconds);
  bool wasNeeded = false;
  for (float idleSeconds = kIdleSeconds;; idleSeconds += Time::Frame()) {
    const std::optional<Vec3> needed = guide.needed();
    if (needed) {
      step->_v = *needed;
      idleSeconds = 0;
    } else if (step->player->playerMoveAndAnimatorController->isWorking || (wasNeeded && guide.rests)) {
      step->_v = kZero;
      idleSeconds = 0;
    } else if (idleSeconds >= kIdleSeconds) {
      if (const auto work = guide.work ? guide.work() : NearestCell(*step)) step->_v = *work;
      idleSeconds = 0;
    }
    wasNeeded = needed.has_value();
    co_await NextFrame();
  }
}
