#pragma once

#include <span>

#include "engine/assets/type_info.h"

// Every type of the game that content, the launcher or the bus must know. The launcher and the bus use this
// order.
std::span<const engine::TypeRow> GameTypes();
