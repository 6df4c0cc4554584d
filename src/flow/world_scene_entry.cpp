#include "flow/world_scene_entry.h"

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/scene/scenes.h"
#include "flow/loading_scene.h"
#include "framework/const_strings.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "sdk/sdk_wrap.h"
#include "staff/house/staff_manager.h"
#include "state/ad_manager.h"
#include "state/addressable_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/save/item_data_system.h"
#include "state/save/mini_game_task.h"
#include "state/save/staff_save_data.h"
#include "state/scene_common.h"
#include "views/ui_loading_canvas.h"
#include "views/view_gold_and_diamond_ui.h"
#include "views/view_transitions.h"
#include "world_map/world_scene_manager.h"

namespace {

constexpr float kBarSpeed = 10000;     // so fast that the bar reaches any target in the next frame
constexpr float kBarUnits = 2;         // length of the bar: 1 for the level's files, 1 for its scene
constexpr float kHeldProgress = 0.9f;  // a loaded scene stays at this progress until it is activated

}  // namespace

DESCRIBED(WorldSceneEntry);

void WorldSceneEntry::OnWake() {
  if (WorldSceneEntry* earlier = Instance()) Destroy(earlier->Object());  // kept from the previous scene
  SingletonBehaviour::OnWake();
  SceneCommon::Init();
}

void WorldSceneEntry::OnStart() {
  const bool staffHouse = engine::ActiveSceneName() == ConstSceneName::Staff_MainScene;
  GameConfig::instance->mainSceneType = staffHouse ? EMainSceneType::Meta_Staff : EMainSceneType::World_Map;
  AdManager::Clear();
  MiniGameTask::ClearTaskId();
  AddressableManager::Instance()->UnloadHouseDependentRes();
  engine::TrimCaches();
  Object()->KeepAcrossScenes();

  if (GlobalData::isFromGameScene) {
    const std::string house = AddressableManager::GetStaffHouseRes(StaffSaveData::CurrentHouseId());
    if (!Res::CheckRes(house)) UI::addToBaseCamera();  // shows the interface's black screen during the load
    Load({house}, &WorldSceneEntry::worldLoadedComplete);
  } else if (GlobalData::isFromLoadingScene) {
    GlobalData::isFromLoadingScene = false;
    ItemDataSystem::ClearAllNewAble();
  } else if (!LoadingScene::IsInitialized()) {
    const AddressableManager::Keys keys = AddressableManager::Instance()->GetMainSceneRes();
    Tessel::Entrance();
    Load(keys, &WorldSceneEntry::worldLoadedComplete);
  }
}

void WorldSceneEntry::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  if (sceneListener_) engine::RemoveSceneLoadedListener(*sceneListener_);
}

// A load continues across scenes, so it may outlive this object.
void WorldSceneEntry::Load(std::vector<std::string> keys, Method done, float WorldSceneEntry::* progress) {
  const Ref<WorldSceneEntry> self = this;
  Res::loadAddressableRes(
      std::move(keys),
      [self, done] {
        if (self) (*self.*done)();
      },
      [self, progress](float share) {
        if (!self || !progress) return;
        *self.*progress = share;
        self->DrawProgress();
      });
}

void WorldSceneEntry::worldLoadedComplete() {
  UI::addToBaseCamera();
  View_GoldAndDiamondUI::Instance()->Init();
  GlobalData::InitLevelData();
  if (GameConfig::instance->mainSceneType == EMainSceneType::Meta_Staff) {
    if (GlobalData::isFromGameScene) View_Transitions::Instance()->ShowTranslateBlackUI(false);
    StaffManager::Instance()->Init();
  } else {
    WorldSceneManager::Instance()->Init();
  }
  Res::loadAddressableRes(AddressableManager::GetStaffSilentResName(), [] {});
  StartRoutine(LoadGameRes(AddressableManager::Instance()->GetLevelRes()));
}

Routine WorldSceneEntry::LoadGameRes(std::vector<std::string> keys) {
  co_await NextFrame();  // loading now would slow down this scene's first frames
  co_await NextFrame();
  Log("---开始静默加载游戏内资源---");
  Load(std::move(keys), &WorldSceneEntry::gameResLoadedComplete, &WorldSceneEntry::curResProgress_);
}

void WorldSceneEntry::gameResLoadedComplete() {
  Log("---游戏内资源加载完成---");
  gameResLoaded_ = true;
  curResProgress_ = 1;
  DrawProgress();
  if (requestEnterGame_) LoadDynamicsRes();
}

void WorldSceneEntry::RequestEnterGameScene() {
  if (std::exchange(requestEnterGame_, true)) return;
  if (gameResLoaded_) LoadDynamicsRes();
}

// Loads files that the level didn't need yet when the others were loaded, such as the model of a tool that
// the player has upgraded since.
void WorldSceneEntry::LoadDynamicsRes() {
  AddressableManager::Keys keys = AddressableManager::Instance()->GetDynamicsRes();
  if (!keys.empty()) Log("---开始加载动态变化后的资源---");
  Load(std::move(keys), &WorldSceneEntry::dynamicsResLoadedComplete,
       &WorldSceneEntry::curDynamicsResProgress_);
}

void WorldSceneEntry::dynamicsResLoadedComplete() { StartRoutine(LoadGameSceneAsync()); }

Routine WorldSceneEntry::LoadGameSceneAsync() {
  Log("---开始游戏场景加载---");
  sceneAsync_ = engine::LoadSceneHeld(ConstSceneName::GameScene);
  sceneAsync_->allowActivation = mayActivate_;  // true if the bar is already full
  while (sceneAsync_->progress < kHeldProgress && !sceneAsync_->isDone) {
    curSceneProgress_ = sceneAsync_->progress;
    DrawProgress();
    co_await NextFrame();
  }
  curSceneProgress_ = 1;
  DrawProgress();
  Log("---游戏场景加载完成---");
}

// Half of the bar is for the level's files. The other half shows the files of LoadDynamicsRes, then the
// scene.
void WorldSceneEntry::DrawProgress() {
  if (bar_)
    bar_->SetProgress(curResProgress_ + (sceneAsync_ ? curSceneProgress_ : curDynamicsResProgress_),
                      kBarUnits);
}

void WorldSceneEntry::ShowLoadProgress(std::function<void()> callback) {
  Log("---显示加载进度条---");
  cbk_ = std::move(callback);
  if (curResProgress_ + curSceneProgress_ >= kBarUnits) {
    TryComplete({});
    return;
  }
  View_Transitions::Instance()->HideTranslateBlackUI();
  UI_LoadingCanvas::Instance()->Show();
  bar_.emplace(UI_LoadingCanvas::Instance()->loadingBar, /*text=*/nullptr, kBarSpeed, /*current=*/0,
               kBarUnits);
  EventUtil::AddListener(UIProgressOneLevel::EProgressEventType::Complete,
                         {this, &WorldSceneEntry::TryComplete}, this);
}

void WorldSceneEntry::TryComplete(const EventArgs& eventArgs) {
  EventUtil::RemoveListener(this);
  if (std::exchange(mayActivate_, true)) return;
  Log("---进入游戏场景---");
  GlobalData::isFromWorldScene = true;
  if (sceneAsync_) sceneAsync_->allowActivation = true;
  sceneListener_ = engine::AddSceneLoadedListener([this](const std::string& name) { OnSceneLoaded(name); });
}

void WorldSceneEntry::OnSceneLoaded(const std::string& name) {
  engine::RemoveSceneLoadedListener(*std::exchange(sceneListener_, std::nullopt));
  Log("Scene loaded: ", name);
  if (name != ConstSceneName::GameScene) return;
  View_Transitions::Instance()->ShowTranslateBlackUI(false);
  SdkWrap::NotifyUiTriggerPoint();
  Destroy(Object());
  if (cbk_) cbk_();
  if (bar_) UI_LoadingCanvas::Instance()->Hide();
}
