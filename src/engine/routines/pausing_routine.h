#pragma once

#include "engine/routines/routine.h"

namespace engine {

// Like Component::StartRoutine, but the routine stands still while that component is switched off, and a wait
// for some seconds goes on afterwards with what was left of them.
RoutineHandle StartPausingRoutine(Component* host, Routine routine);

}  // namespace engine
