#pragma once

#include "engine/scene/scenes.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"
#include "state/tables/tables.h"
#include "support/game_test.h"

// The real level scene on the saved day, without a visit to the house. Change tables (support/tables.h)
// first, then call SceneCommon::Init() and change the save, then enter.
class LevelTest : public GameTestBase {
 protected:
  [[nodiscard]] bool EnterLevel() {
    MainGameScene::mayStartAlone = true;
    OpenScene("GameScene");
    return RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds);
  }

  // Waits until the player has walked up to the owner of the house.
  [[nodiscard]] bool MeetOwner() {
    return RunUntil([] { return Player().metRoomMaster; }, 15);
  }

  // Waits until the owner has spoken and the stick works.
  [[nodiscard]] bool HearGreeting() {
    if (!MeetOwner()) return false;
    // On days with a challenge, the camera turns to it first.
    if (!RunUntil([] { return !Player().IsPlannerOn() || Player().beginWork; })) return false;
    Frames(2);
    return GameManager::playerCanTouch();
  }

  // Waits until tools, stations and buttons have appeared. The player hasn't moved yet.
  [[nodiscard]] bool PassGreeting() {
    if (!HearGreeting()) return false;
    if (!RunUntil([] { return !Level().cameraNode->Vcam_Result->IsActive(); }, 6)) return false;
    RunFor(0.3f);  // the buttons pop up
    return true;
  }

  // `key` is "w", "a", "s" or "d".
  void Walk(std::string_view key, float seconds) {
    HoldKey(key);
    RunFor(seconds);
    ReleaseKey(key);
    Frames();
  }

  // No level offers props, so their manager has to be set up first.
  static void TakeProp(EItemsType kind) {
    PropBuffManager& props = *PropBuffManager::Instance();
    props.gameUI = Level().gameUI;
    props.propsParent = SceneObject::Create("props");
    props.PropsAction(kind, false);
  }

  // Today's values in the level table.
  static int Pay() { return std::stoi((*GameData::currentConfLevel)->drop); }
  static int Goods() { return (*GameData::currentConfLevel)->level_drop; }

  static PlayManager& Level() { return *PlayManager::instance; }
  static Src_PlayerControl& Player() { return *Level().player; }
  static BaseStepClass& Step() { return *Level().currentStepClass; }
};
