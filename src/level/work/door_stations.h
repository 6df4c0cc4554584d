// What work in rooms puts up to the left of the first room's door, on the step's layer, and the way there.
#pragma once

#include "framework/engine_names.h"

class BaseStepClass;
class Src_LevelNode;

struct DoorStation {
  SceneObject* prop;
  SceneObject* area;  // its first child is the trigger
};

// The prop stands `gap` beside the area. Both templates must be loaded.
DoorStation PlaceBesideDoor(const Src_LevelNode& room, std::string_view prop, std::string_view area,
                            std::string triggerName, float gap);

// It becomes the room's TrashCanRecyclePos.
DoorStation PlaceCanBesideDoor(Src_LevelNode& room, std::string triggerName = "CollectTrigger",
                               float gap = 0);

bool IsInDoorway(const BaseStepClass& step, Vec3 place);

// A step before or behind the door: first in line with it, then through it.
Vec3 WayThroughDoor(const BaseStepClass& step, Vec3 from, bool inwards);
