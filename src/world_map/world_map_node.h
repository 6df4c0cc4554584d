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

// Holds the road, the car and the cameras for the map to take.
class World_PlayerNode : public Component {
 public:
  Ref<engine::Path> cm_dollyTracked;
  Ref<engine::PathFollower> cm_dollyCart;
  Ref<Src_CameraFollowRoleMove> src_Follow;
  Ref<SceneObject> enterGameCamera;

  static void Describe(Type<World_PlayerNode>& type);
};

// What a map may say about other traffic. It places none.
class WorldCarManager : public Component {
 public:
  std::vector<std::shared_ptr<Template>> car_templates;
  std::vector<Ref<engine::Path>> paths;
  float car_speed = 4;

  static void Describe(Type<WorldCarManager>& type);
};

// One city: numbered houses along a road, and the car before the one that is being worked on. It is built as
// things stood before the last level (GlobalData's previous values) and then plays what that level has done.
class World_MapNode : public Component {
 public:
  void Init();
  void InitAllHouse();
  void InitAllNumber();
  void InitCarPos();
  void RefreshNumber();

  void RefreshMapProgress();
  Routine MoveRoleToTargetHouse();
  Routine MoveRoleToEnd();  // and on to the next city's map, which takes this one's place
  void LookAtCar();         // glides back from where the finger has left the camera
  void ZoomIntoHouse();
  RoutineHandle Delay(float t, std::function<void()> act);

  Ref<WorldRoom> House(int houseId) const;  // none when the map has no such house

  Ref<SceneObject> buildings;
  Ref<World_PlayerNode> playerNode;
  std::vector<Ref<WorldRoom>> houses;
  std::vector<Ref<SceneObject>> numbersObjList;
  RoutineHandle cameraMoving;  // the drive
  Ref<View_WorldUI> worldUI;   // none at first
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
