// The challenge against the clock.
#pragma once

#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_views.h"

class GameTaskLaunchCom_TimeLimit : public IGameTaskLaunchCom {
 public:
  void InitTaskData() override;
  void AddView() override;
  void CameraHandle(std::function<void()> afterHandle) override { afterHandle(); }
  void ViewLogicBegin() override;
};

class GameTaskViewCom_TimeLimit : public GameTaskBaseViewCom {
 public:
  static std::string ConvertTime(int seconds);  // "02:05"

  bool isSuccess() override;  // also sets _isSuccess, which stops the clock
  void AfterResultHandle() override;

  int limitSec = 0;

  void OnStart() override;

 private:
  Routine CountDown();
  void CheckFaceIcon(float secondsLeft);
  void ShowTime(int seconds);

  float target_ = 0;  // the progress to reach, 0 to 1
  int shownSeconds_ = -1;
};
