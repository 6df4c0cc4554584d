/*
 * Runs the world map's scene: it creates the map and the view, and decides when the player may
 * start a level or move on to the next city. Init builds the map first and the view second, so the
 * first map starts without a view and gets it in InitUI. Later maps come from EnterMap alone,
 * called at the end of the drive to a new city, and reuse the view. IsAtRest guards the play
 * button, the offer of the next city and the drive there.
 */
#include "world_map/world_scene_manager.h"

#include "bridges/msg_greenhold_to_staff.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/cameras/camera_blender.h"
#include "engine/graphics/camera.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"
#include "views/world_step_ui.h"
#include "world_map/view_tools_ui.h"
#include "world_map/view_world_ui.h"
#include "world_map/world_map_node.h"
#include "world_map/world_view_parts.h"

namespace {

constexpr char kViewPath[] = "Assets/Game/UI/View_WorldUI.prefab";
constexpr float kRevealSeconds = 1;
constexpr float kZoomSeconds = 10;  // only its gentle beginning is seen before the screen is black

void DestroyViews() {
  UI::destroyView<View_WorldUI>();
  UI::destroyView<View_ToolsUI>();
  UI::destroyView<World_Guide>();
}

}  // namespace

void WorldSceneManager::Describe(Type<WorldSceneManager>& type) {
  type.Fields<&WorldSceneManager::mapLayer, &WorldSceneManager::upgradeTemplate>();
}
DESCRIBED(WorldSceneManager);

std::string WorldSceneManager::MapPath(int city) {
  // City 2 gives the folder followed by "地图2.prefab".
  return FormatText("{0}地图{1}.prefab", GlobalData::MapTemplatePath, city);
}

void WorldSceneManager::OnWake() {
  SingletonBehaviour::OnWake();
  *instance = this;
  // Empties the layer before Init puts the city's map there.
  Tools::ClearChildren(mapLayer);
}

void WorldSceneManager::Init() {
  EnterMap();
  InitUI();
  if (!GlobalData::isFromGameScene) {
    OfferOfflineEarnings();
    View_GoldAndDiamondUI::Instance()->Show();
  }
  FeedBackManager::Instance()->Loop_BGM(NewConfig::data_GamePlayAudios().背景音乐_主界面);
}

void WorldSceneManager::EnterMap() {
  if (mapNode) Destroy(mapNode->Object());
  mapNode = InstanceManager::CreateObj(MapPath(GlobalData::previous_city), mapLayer)->Need<World_MapNode>();
  mapNode->Init();

  // After a level the map is first revealed for a second, and progress is held back until it can
  // be seen.
  showTransition = GlobalData::isFromGameScene;
  if (showTransition) {
    View_Transitions::Instance()->ShowTranslateBlackUI(false);
    Delay(kRevealSeconds, [this] {
      // Cleared first, because IsAtRest would otherwise still report a transition and the play
      // button would stay hidden.
      showTransition = false;
      mapNode->RefreshMapProgress();
      // Comes after RefreshMapProgress, which may have started a drive. In that case the button
      // stays hidden here, and the drive shows it when it ends.
      RefreshPlayButton();
    });
  } else {
    mapNode->RefreshMapProgress();
  }

  // On the first call the view doesn't exist yet, and InitUI does the rest.
  if (!worldUI) return;
  worldUI->HideUnlockUI();
  worldUI->ShowRoomUI();
}

void WorldSceneManager::InitUI() {
  if (!worldUI) worldUI = UI::NeedView<View_WorldUI>(kViewPath, UI::Layer::bottom);
  // The map looked for the view in its own Init, when there was none.
  mapNode->worldUI = worldUI;
  stepUI = worldUI->step_layer->Need<World_StepUI>();
  worldUI->ShowRoomUI();
  stepUI->UpdateStepIcon(GlobalData::current_step_index, GlobalData::totalStepCount);
  RefreshPlayButton();
  if (GlobalData::IsMapEnd) ShowNextMapUI();  // the map has called it too, but before the view existed
}

void WorldSceneManager::OfferOfflineEarnings() {
  if (!GlobalData::OpenOfflineEarnings()) return;
  // 0 means that no time has been saved yet. There is nothing to measure from, so the time is
  // saved and no earnings are offered.
  if (GameData::LastPlayTimeStamp() == 0) {
    GameData::SavePlayTimeStamp();
  } else if (NewConfig::CommonValue("offline_min") <= static_cast<float>(GameData::PlayTimeStampSub())) {
    worldUI->ShowOffLineUI(true);
  }
}

bool WorldSceneManager::IsAtRest() const {
  // True if no drive is running, the map isn't being revealed and no level is being started.
  return !mapNode->cameraMoving.IsRunning() && !showTransition && !isLeaving_;
}

void WorldSceneManager::RefreshPlayButton() { worldUI->ShowPlayButton(!GlobalData::IsMapEnd && IsAtRest()); }

void WorldSceneManager::EnterRoom() {
  // Only the first call goes through, so pressing twice can't leave the scene twice. The flag
  // stays set, which also keeps RefreshPlayButton from bringing the button back.
  if (std::exchange(isLeaving_, true)) return;
  Warn("---请求进入游戏---");
  worldUI->ShowPlayButton(false);
  mapNode->ZoomIntoHouse();
  engine::CameraBlend& blend = Ref(engine::Camera::Main())->Need<engine::CameraBlender>()->defaultBlend;
  blend.style = engine::BlendStyle::EaseInOut;
  blend.seconds = kZoomSeconds;
  // The views aren't destroyed here. The function that does so is handed over with the request to
  // leave.
  Msg_GreenholdToStaff::LeaveHub(DestroyViews);
}

void WorldSceneManager::ShowNextMapUI() {
  if (worldUI && IsAtRest()) worldUI->ShowUnlockUI();
}

void WorldSceneManager::EnterTransition() {
  // A second press during the drive does nothing, because the first one has set cameraMoving.
  if (GlobalData::IsMapEnd && IsAtRest())
    mapNode->cameraMoving = mapNode->StartRoutine(mapNode->MoveRoleToEnd());
}

void WorldSceneManager::Delay(float seconds, std::function<void()> action) {
  engine::Delay(this, seconds, std::move(action));
}
