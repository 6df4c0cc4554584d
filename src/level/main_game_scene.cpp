/*
 * Finds out which day is to be played, sees that its files are loaded and hands over to
 * PlayManager. OnStart has several ways in: a test or video build first writes its values into the
 * save and then loads the files, a visit from the main scene finds them loaded, and a lone start
 * either loads them or goes to the loading scene. The ways that stay here meet in loadedComplete,
 * which sorts the house's days and calls EnterGame. InitConfData must have run by then, since it
 * sets the day, the kind of work and the layout's address.
 */
#include "level/main_game_scene.h"

#include <algorithm>

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/routines/tween.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/const_strings.h"
#include "framework/tessel/core.h"
#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"
#include "framework/vela/event_util.h"
#include "level/colour_game/mini_game_manager.h"
#include "level/game_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/props/prop_buff_manager.h"
#include "level/skills/skill_buff_manager.h"
#include "state/ad_manager.h"
#include "state/addressable_manager.h"
#include "state/global_data.h"
#include "state/level_test_mode.h"
#include "state/save/game_data.h"
#include "state/save/mini_game_task.h"
#include "state/scene_common.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"
#include "views/gold_effect.h"
#include "views/view_gold_and_diamond_ui.h"

namespace {

// The kind of work that the level table names. An unknown name counts as None.
EnumGameStepType StepOf(const 新关卡表_Entity& level) {
  return engine::ParseEnum<EnumGameStepType>(level.step).value_or(EnumGameStepType::None);
}

bool IsVideoBuild() { return GameConfig::instance->buildType == EBuildType::Video; }

}  // namespace

void MainGameScene::Describe(Type<MainGameScene>& type) {
  type.Fields<&MainGameScene::houseGeneractor, &MainGameScene::TestModel, &MainGameScene::Chapter,
              &MainGameScene::isOpen_SpecLevel, &MainGameScene::SpecLevel, &MainGameScene::testGameTaskType,
              &MainGameScene::miniGameTaskId, &MainGameScene::isOverrideStep, &MainGameScene::Gold,
              &MainGameScene::Diamond, &MainGameScene::CapacityLevel, &MainGameScene::SpeedLevel,
              &MainGameScene::StrengthLevel, &MainGameScene::Friends, &MainGameScene::Pets,
              &MainGameScene::HiredEmployee>();
  type.Field("stepType", &MainGameScene::testStepType);
}
DESCRIBED(MainGameScene);

void MainGameScene::OnWake() {
  instance = this;
  // `stepType` is a reference to GlobalData::currentStepType, so this sets the kind of work for
  // the whole game until InitConfData replaces it.
  stepType = testStepType;
  SceneCommon::Init();
}

void MainGameScene::OnStart() {
  Log("MainGameScene.Start() GlobalData.isFromWorldScene:", *GlobalData::isFromWorldScene);
  GameData::SkillBuffInit();
  LevelTestMode::isOn = TestModel == ESwitchType::Open;
  if (LevelTestMode::isOn && isOpen_SpecLevel) *LevelTestMode::specLevel = SpecLevel;

  if (IsVideoBuild()) Copy(engine::BuiltIn("VideoStudio"));
  if (TestModel == ESwitchType::Open || IsVideoBuild()) {
    SaveTestDataToSaveFile();
    LoadAndEnter();
  } else if (GlobalData::isFromWorldScene) {
    InitConfData();
    loadedComplete();
  } else if (mayStartAlone) {
    LoadAndEnter();
  } else {
    engine::LoadScene(ConstSceneName::LoadingScene);
  }
}

void MainGameScene::OnDestroy() {
  LevelTestMode::isOn = false;
  // This value is static and outlives the scene; a special level chosen for a test would otherwise
  // still be set in the next one.
  LevelTestMode::specLevel->reset();
}

// Loads the files that the main scene would have loaded in a normal start, then enters the level.
void MainGameScene::LoadAndEnter() {
  GlobalData::InitLevelData();
  InitConfData();
  AddressableManager::Keys keys = AddressableManager::Instance()->GetTestLevelRes();
  std::ranges::move(AddressableManager::Instance()->GetDynamicsRes(), std::back_inserter(keys));
  // Also loads the main scene's files, so that the player can go home later. Entering the level would stop a
  // background load.
  std::ranges::move(AddressableManager::Instance()->GetMainSceneRes(), std::back_inserter(keys));
  Tessel::Entrance();
  // The scene may be gone when the files arrive. The Ref is then null, and no level is entered.
  Res::loadAddressableRes(std::move(keys), [self = Ref(this)] {
    if (self) self->loadedComplete();
  });
}

void MainGameScene::SaveTestDataToSaveFile() {
  namespace Key = ConstStrings;
  engine::SaveDocument& save = engine::Saves::Player();
  // InitConfData reads the day back from GameData, so `Chapter` takes effect only through this
  // call.
  GameData::SetCurrLevel(Chapter);
  save.Set(Key::gold, std::to_string(Gold));
  save.Set(Key::diamond, Diamond);
  save.Set(Key::strength, StrengthLevel);
  save.Set(Key::capacity, CapacityLevel);
  save.Set(Key::speed, SpeedLevel);
  save.Set(Key::hiredEmployee, HiredEmployee);
  Msg_StaffToGreenhold::TestSaveData(Friends);
  save.Set(Key::petList, Pets);
  if (miniGameTaskId > 0) {
    save.Set(Key::MiniGameUnlockTask, std::vector{miniGameTaskId});
    MiniGameTask::Init();
    MiniGameTask::SetTaskId();
  }
}

void MainGameScene::InitConfData() {
  Chapter = GameData::CurrLevelNo();
  const 新关卡表_Entity& level = NewConfig::data_Level().Level.At(Chapter);
  GameData::currentConfLevel = &level;
  levelConfigNameStr = level.level_name;
  // The table decides unless an open test overrides the step. A special order wins over both,
  // because its line comes last.
  if (TestModel == ESwitchType::Close || !isOverrideStep) stepType = StepOf(level);
  if (SpecLevelHandle::s_canEnter) stepType = EnumGameStepType::割草_草坪;
  levelConfigResName = AddressableManager::GetLayoutRes(level);

  Log("MainGameScene.Start() GlobalData.level_id:", GameData::CurrLevel());
  Log("MainGameScene.Start() stepType:", stepType);
  Log("MainGameScene.Start() level_name:", levelConfigNameStr);
}

void MainGameScene::loadedComplete() {
  Log("loadedComplete");
  if (IsVideoBuild()) InitConfData();
  SetCurHouseCompleteStep();
  View_GoldAndDiamondUI::Instance()->Show();
  EnterGame();
}

// Sorts the days of today's house by their ids. Say days 4 to 7 have the kinds A, B, C and D, and
// day 6 is played as C: A and B are done, D waits, and the full list has all four. If a special
// order plays A on day 6, only B is done and D waits; C is in neither list, because its id is
// today's.
void MainGameScene::SetCurHouseCompleteStep() {
  const TableRows<新关卡表_Entity>& levels = NewConfig::data_Level().Level;
  const 新关卡表_Entity& today = levels.At(Chapter);
  curHouseCompleteStep.clear();
  curHouseWaitStep.clear();
  houseAllStep.clear();
  for (const 新关卡表_Entity& level : levels) {
    if (level.city != today.city || level.house != today.house) continue;  // cities reuse house numbers
    const EnumGameStepType kind = StepOf(level);
    houseAllStep.push_back(kind);
    // Today's work is neither done nor waiting, even if a special order or a test repeats an earlier day.
    if (kind == stepType) continue;
    if (level.id < today.id) curHouseCompleteStep.push_back(kind);
    if (level.id > today.id) curHouseWaitStep.push_back(kind);
  }
  Log("curHouseCompleteStep: ", curHouseCompleteStep.size());
  Log("curHouseWaitStep: ", curHouseWaitStep.size());
}

void MainGameScene::EnterGame() {
  View_GoldAndDiamondUI::Instance()->Init();
  Add<PropBuffManager>();
  Add<SkillBuffManager>();
  UI::addToBaseCamera();
  // Must come before InitChapter, because it also empties the room list, which InitChapter may
  // fill. The buff managers are added earlier still, as InitData uses SkillBuffManager.
  Clear();
  PlayManager::instance->InitChapter();
  // InitChapter returns before StartGame if the layout is missing. The second test keeps a mini
  // game out of such a level.
  if (MiniGameTask::IsMiniGameStep() && GameManager::gameStart()) {
    miniGameTaskId = MiniGameTask::TaskId();
    Add<MiniGameManager>()->InitMiniGame();
  }
}

void MainGameScene::Clear() {
  // Tweens and listeners go first, so that none of them acts on what the next lines clear.
  engine::KillAllTweens();
  EventUtil::Clear();
  PlayManager::instance->Clear();
  LayerManager::Instance()->ClearStepTempLayer();
  GameManager::Init();
  BehaviourSubstitute::instance()->StopAllRoutines();
  GoldEffect::Clear();
  AdManager::Clear();
}

void MainGameScene::GoHome() {
  GlobalData::isFromGameScene = true;
  // Ends the special order; if the flag stayed set, InitConfData would treat the next day as one
  // too.
  SpecLevelHandle::s_canEnter = false;
  const bool toHouse = GameConfig::instance->mainSceneType == EMainSceneType::Meta_Staff;
  engine::LoadScene(toHouse ? "Staff_MainScene" : "WorldScene");
}
