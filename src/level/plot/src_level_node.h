#pragma once

#include "framework/engine_names.h"

// One room of a level whose work is done room by room.
class Src_LevelNode : public Component {
 public:
  Ref<SceneObject> Plane_OriginPlane;  // the floor
  Ref<SceneObject> doorObj;
  Ref<SceneObject> TrashCanRecyclePos;  // where goods are thrown
  Ref<SceneObject> isInRoomTrans;
  Ref<SceneObject> groundBurnishingObj, groundBurnishingMask;  // the floor that shines
  Ref<SceneObject> Plane_PaintDirtyFloor, Plane_TempPaintCleanFloor;
  Vec3 roomCenterPos{};
  float halfRoomWidth = 0;
  float halfRoomLength = 0;

  // The edges count as inside; what has fallen through the floor doesn't.
  bool IsObjectOutRoom(Vec3 pos) const {
    constexpr float kLowest = -5;
    return pos.z < roomCenterPos.z - halfRoomLength || pos.z > roomCenterPos.z + halfRoomLength ||
           pos.x < roomCenterPos.x - halfRoomWidth || pos.x > roomCenterPos.x + halfRoomWidth ||
           pos.y < kLowest;
  }

  static void Describe(Type<Src_LevelNode>& type);
};
