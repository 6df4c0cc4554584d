// The challenge of the sleeping dog.
#pragma once

#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_views.h"

class LoopingAudioPlayer;

class GameTaskLaunchCom_SleepMan : public IGameTaskLaunchCom {
 public:
  static inline PerRun<bool> isWaked;
  static inline PerRun<bool> isWarning;  // the dog has stirred at least once

  void InitTaskData() override;
  void AddView() override;
  void CameraHandle(std::function<void()> afterHandle) override;
  void ViewLogicBegin() override;
};

// Places the dog at its spot in the garden.
class GameTaskCom_SleepMan : public Component {
 public:
  void CreateDog(const std::shared_ptr<Template>& dog);

  Ref<SceneObject> sleepDogTs;

  void OnStart() override;
};

// The bar over the dog, which shows how close it is to waking.
class View_SleepMan : public Component {
 public:
  void Sleep();
  void SleepWake();
  void WakeAngry();

  Ref<SceneObject> blueImgTs;
  Ref<engine::Animator> animator;
  Ref<engine::Image> img_wakePercent;
  Ref<SceneObject> PopNode;
  Ref<SceneObject> _manTs;

  static void Describe(Type<View_SleepMan>& type);
  void OnLateFrame() override;
};

// The dog's sleep. Each worker who moves near it brings it closer to waking, and quiet calms it again.
class GameTaskObjCom_SleepMan : public Component {
 public:
  static constexpr float kAwakePercent = 100;

  void AudioCreator(bool isCreate);  // false switches to the angry sounds
  void AudioHanler(bool isIdle);
  void ComEndAndStartChase();

  float wakePercent = 0;  // the dog wakes at 100; may sink a little below 0

  void OnStart() override;

 private:
  Routine Behaviour();
  Routine CheckAroundWorkingManCount();
  Routine CheckComplete();     // enables the sounds of the sleeping dog until the result view opens
  Routine CheckAIMoveState();  // plays the sounds of the chase until the result view opens
  bool IsStirring() const { return wakePercent > 0 || _makeNoiseManCount > 0; }
  void FallSilent();

  Ref<engine::Animator> _animator;
  int _makeNoiseManCount = 0;
  Ref<View_SleepMan> _view_sleepMan;
  RoutineHandle routine_Audio;  // runs CheckComplete or CheckAIMoveState; afterwards, the dog is silent
  Ref<LoopingAudioPlayer> _loopingAudioPlayerIdle, _loopingAudioPlayerMove;
};

class GameTaskViewCom_SleepMan : public GameTaskBaseViewCom {
 public:
  void OnStart() override;

 private:
  Routine WatchDog();
};
