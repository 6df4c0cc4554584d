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

// The last part of a day on which a house is furnished. Diamonds rain into the rooms, the player brings them
// to the tool car, and the day ends when the car leaves. This component is on the step's object. Gardens
// don't have this stage.
class DiamondStage : public Component {
 public:
  static constexpr char kDeliveryTrigger[] = "钻石回收区域", kNextLevelTrigger[] = "下一关触发区域";

  // The stage's diamonds are credited at its beginning, but can't be spent while it runs.
  static int SpendableDiamonds();
  static void SpendDiamonds(int price);

  int newSpawnDiamondCount = 0;
  std::vector<Ref<SceneObject>> diamonds;  // the diamonds still in the rooms
  int tempDiamondCount = 0;                // shown on the HUD: the old balance plus the diamonds delivered
  float diamondCollectProgress = 0;
  Ref<SceneObject> toolCar, diamonRecycleTrigger, nextHouseTrigger;
  // If set, the car only comes once all diamonds are picked up, and the camera shows its arrival.
  bool isShowCarMoveAnim = false;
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
  Vec3 stop_{};  // the delivery area, in front of the door
  Ref<engine::Animator> carAni;
  bool knowsHow_ = false;
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;  // seconds since targetGuideObj was set or cleared
};
