/*
 * Builds a level and then drives it. InitChapter checks the layout, builds the plot, the player
 * and the game's view, fills in their data, starts the day's step and only then marks the game as
 * started. From there on, OnFrame and OnPhysicsStep pass their ticks to the step and the player
 * unless the game is paused. Phase works out how far the day has come from the state of the view,
 * the step and the player. The room list is filled only for work that is done in rooms.
 */
#include "level/play_manager.h"

#include <filesystem>

#include "characters/staff_touch_joystick.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/debug/debug_gui.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/physics/physics.h"
#include "engine/scene/scenes.h"
#include "framework/const_strings.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "level/game_manager.h"
#include "level/hiring/employee_manager.h"
#include "level/layer_manager.h"
#include "level/looping_audio_player.h"
#include "level/main_game_scene.h"
#include "level/pause_game.h"
#include "level/physics_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config.h"
#include "level/plot/pieces.h"
#include "level/plot/src_environment.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/roles/friends_manager.h"
#include "level/roles/player_properties_writer.h"
#include "level/roles/src_player_control.h"
#include "level/roles/src_virtual_camera_node.h"
#include "level/skills/skill_buff_manager.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/video/test_video_manager.h"
#include "level/views/view_game_ui.h"
#include "level/work/base_step_class.h"
#include "level/work/step_kinds.h"
#include "sdk/sdk_wrap.h"
#include "state/feed_back_manager.h"
#include "state/instance_manager.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/save/mini_game_task.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"

namespace {

constexpr char kPlayer[] = "Assets/Game/Role/人物_1.prefab";
constexpr char kHud[] = "Assets/Game/UI/View_GameUI.prefab";

constexpr Vec3 kGateCentre{0, -1, 0};
constexpr Vec3 kGateSize{4, 2, 0.5f};

constexpr int kSkipGoldPerDay = 100;
constexpr int kSkipDiamonds = 10;
// A font size of 20 on a screen 1334 pixels high; a height of 2668 gives 40.
constexpr float kDebugFontPerPixel = 20.f / 1334;

SceneObject* FindInPlot(std::string_view name) {
  return MainGameScene::instance->houseGeneractor->Object()->FindInChildren(name);
}

// An ordinary garden and a special order's gate need different components. The gate also gets a
// trigger box which, in the gate's own space, reaches from -2 to 2 across, from -2 to 0 in height
// and from -0.25 to 0.25 in depth.
void MakeSeeThrough(const SceneObject* garden) {
  if (!garden) return;
  if (!SpecLevelHandle::s_canEnter) {
    if (SceneObject* things = garden->FindInChildren("Need_Trans_Obj")) things->Add<Src_TransparentObj>();
  } else if (SceneObject* gate = garden->FindInChildren("Dino_Gate")) {
    engine::BoxCollider* doorway = gate->Add<engine::BoxCollider>();
    doorway->SetTrigger(true);
    doorway->SetCentre(kGateCentre);
    doorway->SetSize(kGateSize);
    gate->Add<Src_TransparentDoor>();
  }
}

void StartFountain(SceneObject* fountain) {
  LoopingAudioPlayer* water =
      InstanceManager::CreateObj(LoopingAudioPlayer::kTemplate, fountain)->Need<LoopingAudioPlayer>();
  water->InitClip(NewConfig::data_GamePlayAudios().环境_流水声);
  water->SetDampAndDis(LoopingAudioPlayer::AudioType::FountainFlow);
  water->Play(true);
}

bool IsRunning() { return GameManager::gameStart() && !GameManager::gamePause(); }

}  // namespace

DESCRIBED(PlayManager);

void PlayManager::OnWake() {
  Log("----> PlayManager Awake <-------");
  instance = this;
}

// Building

void PlayManager::InitChapter() {
  PauseGame::EnterGameInit();
  // Checked before anything is built. StartGame isn't reached in this case, so the level doesn't
  // begin while the other scene opens.
  if (const std::string& layout = MainGameScene::instance->levelConfigResName;
      !Res::getRes<LevelConfig>(layout)) {
    Error("The day can't be played without its layout ", layout);
    return MainGameScene::GoHome();
  }
  InitChapterObject();
  InitData();
  if (!MiniGameTask::IsMiniGameStep()) InitStep();
  engine::Physics::PrepareForDynamicBodies();
  StartGame();
  PlayGameBGM();
}

void PlayManager::InitChapterObject() {
  BuildPlot();
  CreatePlayer();
  // Views outlive the scene, so one from an earlier level must go before getView looks for the new
  // one.
  UI::destroyView<View_GameUI>();
  UI::addView(kHud, UI::Layer::game);
  gameUI = UI::getView<View_GameUI>();
}

void PlayManager::BuildPlot() {
  MainGameScene& scene = *MainGameScene::instance;
  Log("InitChapterObject levelConfigResName:", scene.levelConfigResName);
  HouseGeneractor& builder = *scene.houseGeneractor;
  builder.levelConfig = Res::getRes<LevelConfig>(scene.levelConfigResName);
  Log("levelConfig:",
      builder.levelConfig ? std::filesystem::path(builder.levelConfig->address).stem().string() : "");
  builder.Init();
  scene.src_SwimmingPoolObj = builder.swimmingPool;

  environment = builder.environment;
  environment->Once();
  MakeSeeThrough(FindInPlot(garden::kContainer));
  gardenLogic = SceneObject::Create("GardenLogic", LayerManager::Instance()->SceneLayer)
                    ->Add<Src_GardenLogic>()
                    ->Init();
}

void PlayManager::CreatePlayer() {
  Destroy(playerObj);
  playerObj = InstanceManager::CreateObj(kPlayer, LayerManager::Instance()->RopeLayer);
  player = playerObj->GetInChildren<Src_PlayerControl>();
  player->NeedInChildren<engine::Animator>()->SetController(
      GameData::CurrentControlRoleID() == 0 ? player->AC_male : player->AC_female);
  cameraNode = playerObj->GetInChildren<Src_VirtualCameraNode>();
  cameraNode->Once();
}

void PlayManager::InitData() {
  Log("PlayerManager InitData");
  LayerManager::Instance()->OpenRopeSolver();
  // Physics settings are global and outlast a level. A preset from an earlier day is undone here,
  // before today's step begins.
  PhysicsManager::Reset();
  InitRoleData();
  SkillBuffManager::Instance()->Init();
  player->Init();
  PlayerPropertiesWriter::UpdatePlayerSpeed();
  UpgradeManager::Instance()->Init();
  FriendsManager::Instance()->Init();
  cameraNode->Init(0);
  gameUI->Init();
  gameUI->ShowSettingBtn();
  // Must run before InitStep, which tests the garden's `currStepTs` and may call InitRooms.
  gardenLogic->InitWaitStep();
  gardenLogic->InitCompleteStepRes();
  if (const Ref<TestVideoManager> video = TestVideoManager::Instance()) video->Init(player);
  Log("---InitData End---");
}

void PlayManager::InitRoleData() {
  const StepData step(MainGameScene::instance->stepType);
  RoleData::InitData({.strengthLevel = GameData::CurrentStrength(),
                      .capacityLevel = GameData::CurrentCapacity(),
                      .speedLevel = GameData::CurrentSpeed(),
                      .stepData = step},
                     step);
}

// Call it after the garden's InitWaitStep. A plot without houses is a single room, as large as its ground.
void PlayManager::InitRooms() {
  const HouseGeneractor& builder = *MainGameScene::instance->houseGeneractor;
  SceneObject* layer = LayerManager::Instance()->SceneLayer;
  // Copies the floor pattern and adds a room for it. The room's number is the length of the list
  // before it is added, so numbers start at 0 and agree with the indices that RoomOf returns.
  const auto addRoom = [&](SceneObject* floor, SceneObject* door) {
    const auto& pattern = builder.levelConfig->template_PolishGroundRealObj;
    SceneObject* planes = Copy(construction::Required(pattern, "template_PolishGroundRealObj"), layer);
    planes->SetActive(true);
    // A room without a door gets an empty object in its place, half a plane's side behind the
    // floor's centre. The offset is in the floor's own space, so it stays at the edge of a scaled
    // floor.
    if (!door) {
      door = SceneObject::Create("Door", layer);
      door->SetPosition(floor->ToWorld(-kForward * construction::kPlaneSide / 2.f));
    }
    Src_LevelNode& room = *planes->NeedInChildren<Src_LevelNode>();
    room.Init(static_cast<int>(levelLogic.size()), floor, door);
    room.InitCompleteStepRes();
    room.InitWaitStepRes();
    levelLogic.push_back(&room);
  };

  // The three lists of the builder run in parallel: index i must mean the same house in each. The
  // door is the first child of the front side, used only if the front wall has one.
  for (size_t i = 0; i < builder.Houses.size(); ++i) {
    const SceneObject* front = builder.Houses[i]->FindChild(EnumName(HouseSide::Front));
    addRoom(builder.housePlaneObjs[i],
            front && builder.houseDatas[i].wallWithDoor.front ? front->NeedChild(0) : nullptr);
  }
  if (!levelLogic.empty()) return;
  SceneObject* ground = engine::CreatePlane(layer);
  // A plane at scale 1 is kPlaneSide long, so the size divided by that is the scale. If the side
  // were 10, a ground of 30 by 20 would get 3 by 2. kUp supplies the scale of the vertical axis.
  ground->SetLocalScale(Flat(builder.levelConfig->groundSize) / construction::kPlaneSide + kUp);
  ground->Need<engine::Renderer>()->SetEnabled(false);
  addRoom(ground, nullptr);
}

void PlayManager::InitStep() {
  Log(FormatText("PlayerManager.EnterStep {0} ", currentStepType));
  const StepKind* kind = StepKind::Find(currentStepType);
  // Work without a step class isn't an error: the level starts without a step, so users of
  // `currentStepClass` must expect null.
  if (!kind || !kind->stepClass) return;
  if (kind->container && !gardenLogic->currStepTs)
    return Error(MainGameScene::instance->levelConfigResName, " has no container for today's work, ",
                 currentStepType);
  // The rooms must exist before Begin, which is given the first one, or null if the work doesn't
  // use rooms.
  if (kind->WorksInRooms(!MainGameScene::instance->houseGeneractor->Houses.empty())) InitRooms();
  currentStepClass =
      static_cast<BaseStepClass*>(LayerManager::Instance()->StepTempLayer->Add(*kind->stepClass));
  kind->Begin(*currentStepClass, levelLogic.empty() ? nullptr : levelLogic.front().Get(), player);
}

void PlayManager::StartGame() {
  GameManager::SetGameStart(true);
  GameManager::SetPlayerCanTouch(true);
}

void PlayManager::PlayGameBGM() {
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  FeedBackManager::Instance()->Loop_BGM(SpecLevelHandle::s_canEnter ? sounds.背景音乐_恐龙关卡
                                                                    : sounds.背景音乐_工作中);
  const SceneObject* house = FindInPlot(garden::kDecorativeHouse);
  if (!house) return;
  // Each part with 喷泉 in its name gets a water sound of its own, so a plot can have several.
  for (SceneObject* part : house->Children()) {
    if (part->name.find("喷泉") != std::string::npos) StartFountain(part);
  }
}

void PlayManager::Clear() {
  // EnterGame calls this before the first build, when there is neither a player nor an environment
  // yet.
  if (player) player->Clear();
  if (environment) environment->Opaque();
  // A leftover room would shift the numbers of the new ones, and InitRooms would not make the
  // single room for a plot without houses.
  levelLogic.clear();
}

// Playing

std::optional<int> PlayManager::RoomOf(const Src_BaseRoleControl& role) const {
  for (int room = 0; room < std::ssize(levelLogic); ++room) {
    if (!levelLogic[room]->IsObjectOutRoom(role.Object()->Position())) return room;
  }
  return {};
}

// The tests go from the end of the day backwards, and the first match wins. If a step is both a
// success and a quick finish, the answer is Cheer until the view is over, then Result; a special
// order skips Cheer. With neither flag set, it is Greeting until the result camera is off and the
// player has met the room master. A level without a step counts as Work from the start.
DayPhase PlayManager::Phase() const {
  if (!gameUI || gameUI->IsClosing()) return DayPhase::Leaving;
  const BaseStepClass* step = currentStepClass;
  if (!step) return DayPhase::Work;
  if (step->isSuccess) {
    const bool hasResult = SpecLevelHandle::s_canEnter || gameUI->IsOver();
    return hasResult ? DayPhase::Result : DayPhase::Cheer;
  }
  if (step->isQuickFinish) return DayPhase::Finishing;
  const bool isOnStage = cameraNode->Vcam_Result->IsActive();
  return isOnStage || !player->metRoomMaster ? DayPhase::Greeting : DayPhase::Work;
}

// Null once the step has succeeded, so that no further tick can go on with finished work.
BaseStepClass* PlayManager::WorkingStep() const {
  BaseStepClass* step = currentStepClass;
  return step && !step->isSuccess ? step : nullptr;
}

void PlayManager::OnFrame() {
  if (!IsRunning()) return;
  if (BaseStepClass* step = WorkingStep()) step->SelfUpdate();
  if (player) player->SelfUpdate();
  UpgradeManager::Instance()->SelfUpdate();
  EmployeeManager::Instance()->SelfUpdate();
  // `touchOnce` makes this happen a single time: if other code resets playerOperateOnce, a later
  // touch doesn't set it again.
  if (!touchOnce && StaffTouchJoystick::CurrentRatio() > 0) {
    touchOnce = true;
    GameManager::playerOperateOnce = true;
  }
}

// Moves the player before the step, the reverse of OnFrame, so the work sees what the player did
// in the same physics step.
void PlayManager::OnPhysicsStep() {
  if (!IsRunning()) return;
  if (player) player->SelfFixedUpdate();
  if (BaseStepClass* step = WorkingStep()) step->SelfFixedUpdate();
}

// The test build's panel

void PlayManager::OnDebugGui() {
  using engine::DebugGui;
  if (GameConfig::instance->buildType != EBuildType::Test) return;
  const float width = engine::Screen::Size().x;
  const float height = engine::Screen::Size().y;
  DebugGui::SetFontSize(ToInt(height * kDebugFontPerPixel));

  if (SdkWrap::IsInterstitialAdsTrigged &&
      DebugGui::Button({0.25f * width, 100, 0.5f * width, 0.08f * height},
                       "Interstitial Ads was triggered. \n Click this button to Close")) {
    SdkWrap::IsInterstitialAdsTrigged = false;
  }
  // Sizes are shares of the screen: at a width of 1000, this button reaches from 100 to 360 and
  // Restart from there to 620.
  if (DebugGui::Button({0.1f * width, 0, 0.26f * width, 0.04f * height}, "Skip Level"))
    Delay(this, 0, [this] { SkipLevel(); });  // objects built in this frame must start first
  if (DebugGui::Button({0.36f * width, 0, 0.26f * width, 0.04f * height}, "Restart")) Restart();
  if (DebugGui::Button({0, 0.16f * height, 0.26f * width, 0.03f * height},
                       FormatText("切换AB版本({0})", *ABTestSetting::TestGroup))) {
    ABTestSetting::TestSwitchAB();
  }
}

void PlayManager::Restart() {
  // Once a day is won, it can't restart: the save is already at the next day, whose files aren't loaded. Nor
  // can it restart after the home button was pressed, because the main scene is about to open.
  if (!GameManager::gameStart() || gameUI->IsClosing()) return;
  if (currentStepClass) {
    currentStepClass->SetSuccess();  // or running routines would go on with the work
    currentStepClass->Clear();
  }
  // Loading the scene again renews its objects but not static state, so what levels share is reset
  // first.
  MainGameScene::instance->Clear();
  UI::destroyView<View_GameUI>();  // views outlive the scene, and the buttons of this view need a level
  engine::LoadScene(ConstSceneName::GameScene);
}

void PlayManager::SkipLevel() {
  if (!GameManager::gameStart()) return;  // the level is over already
  // Never applies at present, because every level has a garden.
  if (currentStepType == EnumGameStepType::放家具 && !gardenLogic) {
    GameData::LevelIncrease(1);
    CurrencyTools::EarnAtWork(ECurrencyType::Diamond, kSkipDiamonds);
  }
  // Pays 100 on day 1 and 700 on day 7. This must come before Success: a won day moves the save to
  // the next one, and CurrLevel would then be one too high.
  GameData::GoldIncrease(GameData::CurrLevel() * kSkipGoldPerDay);
  if (currentStepClass) currentStepClass->Success();
}
