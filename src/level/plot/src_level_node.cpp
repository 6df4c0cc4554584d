#include "level/plot/src_level_node.h"

#include "engine/assets/describe.h"

void Src_LevelNode::Describe(Type<Src_LevelNode>& type) {
  type.Field("Plane_OriginPlane", &Src_LevelNode::Plane_OriginPlane);
  type.Field("doorObj", &Src_LevelNode::doorObj);
  type.Field("isInRoomTrans", &Src_LevelNode::isInRoomTrans);
  type.Field("groundBurnishingObj", &Src_LevelNode::groundBurnishingObj);
  type.Field("groundBurnishingMask", &Src_LevelNode::groundBurnishingMask);
  type.Field("Plane_PaintDirtyFloor", &Src_LevelNode::Plane_PaintDirtyFloor);
  type.Field("Plane_TempPaintCleanFloor", &Src_LevelNode::Plane_TempPaintCleanFloor);
}
DESCRIBED(Src_LevelNode);
