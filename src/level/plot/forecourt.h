// The ground before the first room's door, where hire areas, the upgrade area and vehicles are put up.
#pragma once

#include "framework/engine_names.h"

namespace forecourt {

Vec3 Door();         // on the floor. A level without rooms has none; there it is where the player began.
float StreetEdge();  // the z at which the walkable ground ends

// A new area on the step's layer. Gives its first child, the trigger, by its new name.
SceneObject* CreateArea(std::string_view file, std::string_view triggerName);
Vec3 SizeOf(const SceneObject* trigger);

void MakeRoom(Vec3 centre, Vec3 size);  // takes away the benches, planters and the like that stand there

}  // namespace forecourt
