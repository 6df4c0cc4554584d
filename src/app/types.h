#pragma once

#include <span>

#include "engine/assets/type_info.h"

// Every game type that content, the launcher or the bus needs to know. The launcher creates components, and
// the bus calls receivers, in this order.
std::span<const engine::TypeRow> GameTypes();
