// The ground in front of the first room's door, with the hire areas, the upgrade area and vehicles.
#pragma once

#include "framework/engine_names.h"

namespace forecourt {

Vec3 Door();         // on the floor; in a level without rooms, where the player started
float StreetEdge();  // the z at which the walkable ground ends

// Creates an area on the step's layer and returns its first child, the trigger, with its new name.
SceneObject* CreateArea(std::string_view file, std::string_view triggerName);
Vec3 SizeOf(const SceneObject* trigger);

void MakeRoom(Vec3 centre, Vec3 size);  // hides benches, planters and the like that are in the way

}  // namespace forecourt
