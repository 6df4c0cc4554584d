// The challenge of the flowers that must not be trampled.
#pragma once

#include "level/challenges/game_task_handler.h"
#include "level/challenges/game_task_views.h"

class GameTaskLaunchCom_Flower : public IGameTaskLaunchCom {
 public:
  void InitTaskData() override;
  void AddView() override;
  void CameraHandle(std::function<void()> afterHandle) override;
  void ViewLogicBegin() override;

  void DoCameraChange2();
};

// A flower that is still standing. Companions walk around it, and only the player can trample it.
class GameTaskObjCom_Flower : public Component {
 public:
  void Check();
  void FlowerBeHit();  // flattens the model and destroys this component

  void OnStart() override;

 private:
  static constexpr int kStanding = 2;

  Ref<SceneObject> _playerTs;
  int flowerState = kStanding;
  float radius_ = 0;
};

// Plants a flower at each flower spot of the garden, and counts those that still stand.
class GameTaskCom_Flower : public Component {
 public:
  void CreateFlowers(const std::shared_ptr<Template>& flower);
  float existFlowerPercent() const;  // 0 to 1

  Ref<SceneObject> flowerPosContainerTs;

  void OnStart() override;
  void OnFrame() override;

 private:
  std::vector<Ref<GameTaskObjCom_Flower>> _list_flowerClass;
};

class GameTaskViewCom_Flower : public GameTaskBaseViewCom {
 public:
  void OnStart() override;

 private:
  Routine WatchFlowers();

  Ref<GameTaskCom_Flower> com_flower;
};
