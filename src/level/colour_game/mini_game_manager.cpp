/*
 * Picks the order for the current colour task, creates the template that the order names and takes
 * touch control from the player.
 */
#include "level/colour_game/mini_game_manager.h"

#include "engine/assets/describe.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/save/mini_game_task.h"
#include "state/tables/new_config.h"

DESCRIBED(MiniGameManager);

void MiniGameManager::OnWake() {
  Log("----> MiniGameManager Awake <-------");
  SingletonBehaviour::OnWake();
}

void MiniGameManager::InitMiniGame() {
  Log("----> MiniGameManager InitMiniGame <-------");
  // This must come before the template is created, because the game reads its texts and threshold
  // from this entry.
  colormix = &NewConfig::data_MiniGame().colormix.At(MiniGameTask::TaskId());
  InstanceManager::CreateObj(GlobalData::GetTemplatePath(colormix->templateName),
                             LayerManager::Instance()->SceneLayer);
  GameManager::SetPlayerCanTouch(false);
}
