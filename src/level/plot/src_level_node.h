#pragma once

#include "framework/engine_names.h"

struct HouseConfig;

// One room of a level whose work is done room by room: its floor and door, and the planes that show the state
// of that floor. A garden floor to polish also has this component, but only with the planes for polishing.
class Src_LevelNode : public Component {
 public:
  Ref<SceneObject> Plane_OriginPlane;  // the floor
  Ref<SceneObject> doorObj;
  Ref<SceneObject> isInRoomTrans;  // the space inside the room, a little larger than the floor
  Ref<SceneObject> tileParentTrans;
  Ref<SceneObject> groundBurnishingObj, groundBurnishingMask;  // the polished floor
  Ref<SceneObject> Plane_PaintDirtyFloor;                      // its material shows both dirt and polish
  Ref<SceneObject> Plane_TempPaintCleanFloor;
  std::shared_ptr<Template> GarbageBag_pfb;
  Ref<SceneObject> TrashCanRecyclePos;                 // the can beside the door
  Ref<SceneObject> Plane_PaintPouringCementRootFloor;  // child 0 stores the poured area, child 1 shows it
  int roomId = 0;                                      // the index of its house in LevelConfigData
  Vec3 roomSize{}, roomCenterPos{};
  float halfRoomWidth = 0;
  float halfRoomLength = 0;

  void Init(int id, SceneObject* plane, SceneObject* door);  // fits all planes to the floor
  void Preview(SceneObject* plane);                          // for making layouts: the floor with its dirt
  void InitCompleteStepRes();                                // shows the results of the house's earlier work
  void InitWaitStepRes();                                    // shows the dirt that later work will polish
  void ShowDirtOf(const HouseConfig& house);                 // shows this house's dirt on the floor

  // The edges count as inside. Anything that has fallen through the floor counts as outside.
  bool IsObjectOutRoom(Vec3 pos) const {
    constexpr float kLowest = -5;
    return pos.z < roomCenterPos.z - halfRoomLength || pos.z > roomCenterPos.z + halfRoomLength ||
           pos.x < roomCenterPos.x - halfRoomWidth || pos.x > roomCenterPos.x + halfRoomWidth ||
           pos.y < kLowest;
  }

  static void Describe(Type<Src_LevelNode>& type);
  void OnWake() override { HideAll(); }

 private:
  void HideAll();
  void ResetPlane();
  void InitStepRes();
  void CementDoorway();
  void InitRender();
  Routine InitPaintCleanPlane(bool isNeedPolishTile);
};
