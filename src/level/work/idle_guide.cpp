#include "level/work/idle_guide.h"

#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {
constexpr float kFirstHintSeconds = 1;
constexpr float kIdleSeconds = 5;
}  // namespace

Routine GuideIdlePlayer(Ref<BaseStepClass> step, std::function<const SceneObject*()> neededArea) {
  co_await Seconds(kFirstHintSeconds);
  for (float idleSeconds = kIdleSeconds;; idleSeconds += Time::Frame()) {
    if (const SceneObject* area = neededArea()) {
      step->_v = area->Position();
      idleSeconds = kIdleSeconds;  // afterwards it leads straight back to the work
    } else if (step->player->playerMoveAndAnimatorController->isWorking) {
      step->_v = kZero;
      idleSeconds = 0;
    } else if (idleSeconds >= kIdleSeconds) {
      step->_v =
          step->stepJudgeInteractionUseCellList.at(0)->GetClosestPos(step->player->Object()->Position());
      idleSeconds = 0;
    }
    co_await NextFrame();
  }
}
