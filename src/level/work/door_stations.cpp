/*
 * Creates a station from two templates, measures it where it appears and only then moves it beside
 * the door; the can's version also registers it with the room and the environment. The doorway
 * functions work from the step's doorPosition and doorForward, and steer walkers through in two
 * legs, in separate lanes for each direction.
 */
#include "level/work/door_stations.h"

#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/src_environment.h"
#include "level/plot/src_level_node.h"
#include "level/work/base_step_class.h"
#include "state/game_config.h"
#include "state/instance_manager.h"

namespace {
constexpr char kCan[] = "Assets/Game/ArtAsset/室外道具/室外道具_垃圾桶.prefab";
constexpr char kCanArea[] = "Assets/Game/ArtAsset/触发区域/通用道具触发区域.prefab";
constexpr float kLeftOfDoor = 2;
constexpr float kBeforeWall = 0.5f;
constexpr float kAboveFloor = 0.01f;
constexpr float kDoorwayDepth = 0.8f, kDoorwayHalfWidth = 0.6f;
// Offsets from the middle of the door. People going in and people coming out use separate lanes.
constexpr float kLaneIn = 0.1f, kLaneOut = -0.45f;
constexpr float kInLane = 0.3f;
constexpr float kBeforeDoor = 0.6f;  // how far before or behind the door to stop
}  // namespace

DoorStation PlaceBesideDoor(const Src_LevelNode& room, std::string_view prop, std::string_view area,
                            std::string triggerName, float gap) {
  SceneObject* layer = LayerManager::Instance()->StepTempLayer;
  const DoorStation station{InstanceManager::CreateObj(prop, layer), InstanceManager::CreateObj(area, layer)};
  SceneObject* trigger = station.area->NeedChild(0);
  trigger->name = std::move(triggerName);
  const Bounds ring = trigger->Need<Collider>()->WorldBounds();
  const Vec3 propSize = station.prop->NeedInChildren<engine::MeshRenderer>()->WorldBounds().Size();

  const Vec3 door = room.doorObj->Position();
  const float y = room.Plane_OriginPlane->Position().y + kAboveFloor;
  const float z = door.z - std::max(ring.Size().z, propSize.z) / 2 - kBeforeWall;
  // The trigger may sit off its template's origin, so the offset is measured before the move and
  // taken off again. With the ring 0.3 right of the origin, the area goes 0.3 further left.
  const Vec3 ringFromOrigin = Flat(ring.Centre() - station.area->Position());
  station.area->SetPosition(Vec3(door.x - kLeftOfDoor - ring.Size().x / 2, y, z) - ringFromOrigin);
  // For a ring 2 wide, no gap and a prop 1 wide, the ring's centre is 3 left of the door and the
  // prop's 4.5, so they just touch.
  station.prop->SetPosition({door.x - kLeftOfDoor - ring.Size().x - gap - propSize.x / 2, y, z});
  return station;
}

DoorStation PlaceCanBesideDoor(Src_LevelNode& room, std::string triggerName, float gap) {
  const DoorStation can = PlaceBesideDoor(room, kCan, kCanArea, std::move(triggerName), gap);
  room.TrashCanRecyclePos = can.prop;
  PlayManager::instance->environment->AddToTransparentList(can.prop->GetAllInChildren<engine::Renderer>());
  // In a video build the station is still placed and registered, but hidden.
  for (const Ref<SceneObject> part : {can.prop, can.area})
    part->SetActive(GameConfig::instance->buildType != EBuildType::Video);
  return can;
}

bool IsInDoorway(const BaseStepClass& step, Vec3 place) {
  const Vec3 off = place - step.doorPosition;
  return std::abs(off.z) < kDoorwayDepth && std::abs(off.x) < kDoorwayHalfWidth;
}

Vec3 WayThroughDoor(const BaseStepClass& step, Vec3 from, bool inwards) {
  const Vec3 lane = step.doorPosition + kRight * (inwards ? kLaneIn : kLaneOut);
  const bool isInLine = IsInDoorway(step, from) || std::abs(from.x - lane.x) <= kInLane;
  // doorForward points into the room. Going in, somebody out of line is sent 0.6 before the door,
  // and once within 0.3 of the lane, 0.6 behind it; going out, the signs swap. The side on which
  // `from` lies is not checked.
  return lane + step.doorForward * (isInLine == inwards ? kBeforeDoor : -kBeforeDoor);
}
