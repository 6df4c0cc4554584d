// What lies about only for the work, and would stand before faces in a day's first and last picture.
#pragma once

#include "framework/engine_names.h"

class Src_BaseRoleControl;

std::vector<SceneObject*> WorkProps();                                 // cans, rings, pallets, skill boxes
std::vector<SceneObject*> HeldTools(const Src_BaseRoleControl& role);  // in his hands and on his back
