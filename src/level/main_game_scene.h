#pragma once

#include "framework/engine_names.h"
#include "level/challenges/game_task_type.h"
#include "state/game_config.h"
#include "state/global_data.h"

class HouseGeneractor;
class Src_SwimmingPoolObj;

// The root of the level scene. It finds out which level is to be played and has PlayManager build it.
class MainGameScene : public Component {
 public:
  static inline Ref<MainGameScene> instance;
  // If set, this can be the first scene that is loaded, and then plays the saved day. Otherwise the loading
  // scene must come first.
  static inline PerRun<bool> mayStartAlone;

  // The level

  int Chapter = 1;  // the level's row in 新关卡表
  EnumGameStepType& stepType = GlobalData::currentStepType;
  std::string levelConfigNameStr = "level_config_0";
  std::string levelConfigResName;  // the address of the level's layout
  int miniGameTaskId = 0;
  Ref<HouseGeneractor> houseGeneractor;
  Ref<Src_SwimmingPoolObj> src_SwimmingPoolObj;  // set once the plot is built; null without a pool

  // The kinds of work on today's house, in the order of its days: before today, after today, and all.
  std::vector<EnumGameStepType> curHouseCompleteStep, curHouseWaitStep, houseAllStep;

  // If TestModel is Open, the scene writes `Chapter` and these values into the save, then starts by itself.

  ESwitchType TestModel = ESwitchType::Close;
  bool isOpen_SpecLevel = false;
  int SpecLevel = 1;
  GameTaskType testGameTaskType = GameTaskType::无;
  bool isOverrideStep = false;                               // if set, the day's work is `testStepType`
  EnumGameStepType testStepType = EnumGameStepType::铲地板;  // `stepType` starts with this value
  uint64_t Gold = 0;
  int Diamond = 0;
  int CapacityLevel = 1;
  int SpeedLevel = 1;
  int StrengthLevel = 1;
  std::vector<int> Friends, Pets, HiredEmployee;

  void InitConfData();
  void loadedComplete();  // called once the level's files are in the cache
  void SetCurHouseCompleteStep();
  void EnterGame();
  static void GoHome();
  void Clear();  // resets the state that levels share; called before a level is built and when it is left
  void SaveTestDataToSaveFile();

  static void Describe(Type<MainGameScene>& type);
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void LoadAndEnter();
};
