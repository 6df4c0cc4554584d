#pragma once

#include <functional>

#include "framework/engine_names.h"

class Src_CameraFollowRoleMove;
class View_WorldUI;
class WorldRoom;
namespace engine {
class Path;
class PathFollower;
}  // namespace engine

// References to a map's road, car and cameras, for World_MapNode.
class World_PlayerNode : public Component {
 public:
  Ref<engine::Path> cm_dollyTracked;
  Ref<engine::PathFollower> cm_dollyCart;
  Ref<Src_CameraFollowRoleMove> src_Follow;
  Ref<SceneObject> enterGameCamera;

  static void Describe(Type<World_PlayerNode>& type);
};

// Settings for other traffic on a map. No traffic is created from them.
class WorldCarManager : public Component {
 public:
  std::vector<std::shared_ptr<Template>> car_templates;
  std::vector<Ref<engine::Path>> paths;
  float car_speed = 4;

  static void Describe(Type<WorldCarManager>& type);
};

// One city: numbered houses along a road, and the car in front of the current one. The map is first built as
// it was before the last level (GlobalData's previous values). Then it plays the progress made in that level.
class World_MapNode : public Component {
 public:
  void Init();
  void InitAllHouse();
  void InitAllNumber();
  void InitCarPos();
  void RefreshNumber();

  void RefreshMapProgress();
  Routine MoveRoleToTargetHouse();
  Routine MoveRoleToEnd();  // also replaces this map with that of the next city
  void LookAtCar();         // moves the camera back to the car after the player has dragged the map
  void ZoomIntoHouse();
  RoutineHandle Delay(float t, std::function<void()> act);

  Ref<WorldRoom> House(int houseId) const;  // null if the map has no such house

  Ref<SceneObject> buildings;
  Ref<World_PlayerNode> playerNode;
  std::vector<Ref<WorldRoom>> houses;
  std::vector<Ref<SceneObject>> numbersObjList;
  RoutineHandle cameraMoving;  // runs while the car drives to the next house or city
  Ref<View_WorldUI> worldUI;   // null until the interface is created
  RoutineHandle showNextMapUI;
  Ref<SceneObject> particleCar, particleCarBack;
  Ref<engine::Path> cm_dollyTracked;
  Ref<engine::PathFollower> cm_dollyCart;
  Ref<Src_CameraFollowRoleMove> src_Follow;
  Ref<SceneObject> enterGameCamera;
  bool mapLoadDone = false;

  static void Describe(Type<World_MapNode>& type);

 private:
  Routine Drive(float target, std::function<void(float share)> onTheWay);
  void UpgradePreviousHouse();
  void ShowNumber(int houseId, bool show);
  void AllowDraggingAfter(float seconds);

  RoutineHandle allowDragging_;
};
