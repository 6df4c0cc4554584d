// The ground in front of the first room's door, with the hire areas, the upgrade area and vehicles.
#pragma once

#include "framework/engine_names.h"

namespace forecourt {

Vec3 Door();         // the door's position on the floor; without rooms, the player's first position
float StreetEdge();  // the z at which the walkable ground ends

// Creates an area on the layer for today's work. Returns its first child, the trigger, renamed to
// `triggerName`.
SceneObject* CreateArea(std::string_view file, std::string_view triggerName);
Vec3 SizeOf(const SceneObject* trigger);

void MakeRoom(Vec3 centre, Vec3 size);  // hides benches, planters and the like that are in the way

}  // namespace forecourt
