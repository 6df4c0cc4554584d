#pragma once

#include "engine/routines/routine.h"

namespace engine {

// Like Component::StartRoutine, but the routine pauses while the component is disabled. When it is enabled
// again, a wait for some seconds continues with the time that was left.
RoutineHandle StartPausingRoutine(Component* host, Routine routine);

}  // namespace engine
