#include "app/types.h"

// The launcher creates components, and the bus calls receivers, in the order of this table.
static const std::vector<engine::TypeRow> kRows = {
    // Framework

    // State and scene flow

    // Level

    // Construction

    // Work steps

    // Companions, props, skills and challenges

    // Interface

    // Staff house

    // SDK

    // Demos

};

std::span<const engine::TypeRow> GameTypes() { return kRows; }
