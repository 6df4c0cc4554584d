#include "flow/loading_scene.h"

#include "engine/assets/describe.h"
#include "engine/catch_up.h"
#include "engine/graphics/graphics.h"
#include "engine/interface/rectangle.h"
#include "engine/scene/scenes.h"
#include "flow/world_scene_entry.h"
#include "framework/const_strings.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "level/physics_manager.h"
#include "sdk/sdk.h"
#include "state/addressable_manager.h"
#include "state/game_config.h"
#include "state/global_data.h"
#include "state/scene_common.h"
#include "views/ui_loading_canvas.h"

namespace {

constexpr float kBarSpeed = 10000;  // so fast that the bar reaches any target in the next frame
constexpr float kPatternSize = 512;

Routine InitSDK() {
  co_await Orb::Init();
  // If the SDK is ready at once, OnWake hasn't created SceneCommon yet, which contains the MiniGameTool.
  if (!SceneCommon::instance) co_await NextFrame();
  MiniGameTool::Instance()->isEnterFromDesktop = Orb::IsFromDesktop();
  MiniGameTool::Instance()->CheckDate();
}

}  // namespace

void LoadingScene::Describe(Type<LoadingScene>& type) { type.Fields<&LoadingScene::loadingUI>(); }
DESCRIBED(LoadingScene);

void LoadingScene::OnWake() {
  SingletonBehaviour::OnWake();
  Analytics::EnableDebugging();            // first, to log the SDK's first events too
  RoutineRunner::StartRoutine(InitSDK());  // not on this object, which may be gone before the SDK is ready
  Log("--SdkWrap 开始初始化--");
  SdkWrap::Init([] { Log("--SdkWrap 初始化完成--"); });
  PhysicsManager::Init();
  SceneCommon::Init();  // after the SDK, whose start may clear the preferences
  GlobalData::isFromLoadingScene = true;
  engine::Graphics::WarmUp();
  engine::SetCatchUp(false);  // or the bar would skip steps after a slow frame
}

void LoadingScene::OnStart() {
  Analytics::LogEvent("开始加载");
  Object()->KeepAcrossScenes();
  EventUtil::Clear();
  UI_LoadingCanvas::Instance()->Show();
  bar_.emplace(UI_LoadingCanvas::Instance()->loadingBar, /*text=*/nullptr, kBarSpeed, /*current=*/0,
               /*total=*/1);
  EventUtil::AddListener(UIProgressOneLevel::EProgressEventType::Complete, {this, &LoadingScene::TryComplete},
                         this);

  Core::RootNode = nullptr;
  const AddressableManager::Keys keys = AddressableManager::Instance()->GetMainSceneRes();
  Tessel::Entrance();
  const Ref<LoadingScene> self = this;
  Res::loadAddressableRes(
      keys,
      [self] {
        if (self) self->loadedComplete();
      },
      [self](float progress) {
        if (self) self->bar_->SetProgress(progress, 1);
      });

  Log("开始加载场景：", Time::Game());
  const bool staffHouse = GameConfig::instance->mainSceneType == EMainSceneType::Meta_Staff;
  engine::LoadScene(staffHouse ? ConstSceneName::Staff_MainScene : ConstSceneName::WorldScene);
}

void LoadingScene::loadedComplete() {
  Log("---大世界资源加载完成---");
  Analytics::LogEvent("加载完成");
  bar_->SetProgress(1, 1);
}

void LoadingScene::TryComplete(const EventArgs& eventArgs) {
  StartRoutine(EnterWorldScene());
  EventUtil::RemoveListener(this);
}

Routine LoadingScene::EnterWorldScene() {
  Log("---进入大地图场景---");
  co_await Until([] { return WorldSceneEntry::IsInitialized() && !engine::Graphics::IsWarmingUp(); });
  co_await NextFrame();  // so that the entry object has started
  engine::SetCatchUp(true);
  Destroy(loadingUI);
  Destroy(Object());
  UI_LoadingCanvas::Instance()->Hide();
  WorldSceneEntry::Instance()->worldLoadedComplete();
}

void BackgroundUIMove::Describe(Type<BackgroundUIMove>& type) {
  type.Fields<&BackgroundUIMove::_rectTransform, &BackgroundUIMove::xSpeed, &BackgroundUIMove::ySpeed>();
}
DESCRIBED(BackgroundUIMove);

void BackgroundUIMove::OnStart() {
  if (!_rectTransform) _rectTransform = Get<engine::Rectangle>();
}

void BackgroundUIMove::OnFrame() {
  offset += Vec3(xSpeed, ySpeed, 0) * Time::FrameSeconds();
  _rectTransform->SetAnchoredPosition({offset.x, offset.y});
  if (offset.x > kPatternSize) offset.x -= kPatternSize;
  if (offset.y > kPatternSize) offset.y -= kPatternSize;
}
