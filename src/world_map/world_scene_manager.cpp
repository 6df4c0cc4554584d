#include "world_map/world_scene_manager.h"

#include "engine/assets/describe.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"

DESCRIBED(WorldSceneManager);

void WorldSceneManager::Init() {
  if (GlobalData::isFromGameScene) {
    View_Transitions::Instance()->ShowTranslateBlackUI(false);
  } else {
    View_GoldAndDiamondUI::Instance()->Show();
  }
  FeedBackManager::Instance()->Loop_BGM(NewConfig::data_GamePlayAudios().背景音乐_主界面);
}
