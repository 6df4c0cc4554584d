#pragma once

#include "engine/interface/button.h"

namespace engine {

// Calls the operations that a view file has bound to an event of this control.
void RunBindings(SceneObject* control, std::vector<ClickBinding>& bindings);

}  // namespace engine
