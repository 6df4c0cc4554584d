/*
 * Measures a prop and its pad by their meshes and lines them up to the left of the door, pad
 * nearer, just above the floor.
 */
#include "level/work/door_station.h"

#include "engine/graphics/renderer.h"
#include "level/plot/src_level_node.h"

namespace {

constexpr float kAboveFloor = 0.01f;
constexpr float kBeforeWall = 0.5f;
constexpr float kBesideDoor = 2;
constexpr float kBeyondPad = 0.2f;

Vec3 SizeOf(const SceneObject* object) {
  return object->NeedInChildren<engine::MeshRenderer>(true)->WorldBounds().Size();
}

}  // namespace

void PlaceBesideDoor(const Src_LevelNode& room, SceneObject* prop, SceneObject* pad) {
  const Vec3 propSize = SizeOf(prop), padSize = SizeOf(pad);
  const Vec3 door = room.doorObj->Position();
  const float y = room.Plane_OriginPlane->Position().y + kAboveFloor;
  // The deeper of the two decides, so both clear the wall: depths of 1 and 2 put the centres 1 +
  // 0.5 before the door.
  const float z = door.z - std::max(propSize.z, padSize.z) / 2 - kBeforeWall;
  pad->SetPosition({door.x - kBesideDoor - padSize.x / 2, y, z});
  prop->SetPosition({door.x - kBesideDoor - padSize.x - kBeyondPad - propSize.x / 2, y, z});
}
