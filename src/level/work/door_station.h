#pragma once

#include "framework/engine_names.h"

class Src_LevelNode;

// Puts a station of work in rooms outside the door, on its left: first the pad that workers step on, and
// beyond it what they come for (the can, the pallet). Each is as large as its first mesh.
void PlaceBesideDoor(const Src_LevelNode& room, SceneObject* prop, SceneObject* pad);
