// For work in rooms: places stations to the left of a room's door, and finds the way through the door.
#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
class Src_LevelNode;

struct DoorStation {
  SceneObject* prop;
  SceneObject* area;  // its first child is the trigger
};

// `gap` is the distance between the prop and the area. Both templates must be loaded.
DoorStation PlaceBesideDoor(const Src_LevelNode& room, std::string_view prop, std::string_view area,
                            std::string triggerName, float gap);

// The prop becomes the room's TrashCanRecyclePos.
DoorStation PlaceCanBesideDoor(Src_LevelNode& room, std::string triggerName = "CollectTrigger",
                               float gap = 0);

bool IsInDoorway(const BaseStepClass& step, Vec3 place);

// Returns where to walk next to get through the door: first to a point on this side, then to one beyond it.
Vec3 WayThroughDoor(const BaseStepClass& step, Vec3 from, bool inwards);
