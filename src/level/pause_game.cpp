#include "level/pause_game.h"

#include "engine/assets/describe.h"
#include "level/play_manager.h"
#include "level/work/base_step_class.h"

namespace {

// Never counts below 0: EnterGameInit resets the count even if views are open, and these still close later.
void CountViews(int more) {
  PauseGame::pauseGameViewNum = std::max(*PauseGame::pauseGameViewNum + more, 0);
  PauseGame::CheckPauseStatus();
}

}  // namespace

void PauseGame::CheckPauseStatus() {
  if (!PlayManager::instance) return;
  Log("pauseGameViewNum:", *pauseGameViewNum);
  if (BaseStepClass* step = PlayManager::instance->currentStepClass)
    step->SetPauseRoleControl(/*inControl=*/!IsPaused());
}

DESCRIBED(PauseGameCom_AwakeAndDestroy);
void PauseGameCom_AwakeAndDestroy::OnWake() { CountViews(+1); }
void PauseGameCom_AwakeAndDestroy::OnDestroy() { CountViews(-1); }

DESCRIBED(PauseGameCom_EnableAndDisable);
void PauseGameCom_EnableAndDisable::OnEnable() { CountViews(+1); }
void PauseGameCom_EnableAndDisable::OnDisable() { CountViews(-1); }
