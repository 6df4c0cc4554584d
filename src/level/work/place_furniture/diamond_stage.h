#pragma once

#include "framework/engine_names.h"

class CrashTileFragment;
class Src_BaseRoleControl;
class Src_DiamondSpawner;
class Src_PlayerControl;
class Step_TransportFurniture;
namespace engine {
class Animator;
}

// How furnishing a house's rooms ends: the day is won, diamonds rain, the player brings them to the tool car
// and follows it to the next house. It lives beside the step. A garden has none.
class DiamondStage : public Component {
 public:
  static constexpr char kDeliveryTrigger[] = "钻石回收区域", kNextLevelTrigger[] = "下一关触发区域";

  // The stage's diamonds are credited at its beginning, but can't be spent while it runs.
  static int SpendableDiamonds();
  static void SpendDiamonds(int price);

  int newSpawnDiamondCount = 0;
  std::vector<Ref<SceneObject>> diamonds;  // that still lie in the rooms
  int tempDiamondCount = 0;                // on the HUD: the balance before, and what has been delivered
  float diamondCollectProgress = 0;
  Ref<SceneObject> toolCar, diamonRecycleTrigger, nextHouseTrigger;
  bool isShowCarMoveAnim = false;  // the car comes only after the last diamond, and the camera watches
  bool recycleDiamondCompleted = false;
  bool isCarLeaveHouse = false;

  void Begin(Step_TransportFurniture* finished);
  void CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role);
  void SelfOnTriggerEnter(const SceneObject* entered, Src_BaseRoleControl* role);
  void ArrowUpdate();

 private:
  Routine ShowSurpriseWindow();
  Routine PlayHandClapAnim();
  Routine WidenCamera();
  Routine SpawnDiamond();
  Routine SpawnToolCar();
  Routine CameraLookAtNewTarget();
  Routine BringOne(Ref<Src_PlayerControl> helper);
  void Deliver(Src_BaseRoleControl* role);
  Routine ShowNextLevelTrigger(float pullTime);
  Routine CarLeaveRoom(Ref<Src_BaseRoleControl> role);
  void OpenEmployeeAI(bool isOpen);

  Ref<Step_TransportFurniture> step;
  std::vector<Ref<Src_DiamondSpawner>> spawners_;  // one for each room
  bool areScattered_ = false;
  Vec3 stop_{};  // before the door, on the car's road
  Ref<engine::Animator> carAni;
  bool knowsHow_ = false;
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;  // since that was chosen
};
