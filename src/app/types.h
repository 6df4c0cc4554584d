#pragma once

#include <span>

#include "engine/assets/type_info.h"

// Every game type that content, LaunchComs or EventSystem needs to know. LaunchComs creates components, and
// EventSystem calls receivers, in this order.
std::span<const engine::TypeRow> GameTypes();
