/*
 * Runs routines on a single component, which Runner() creates at first need and which survives
 * scene loads. StartAsync wraps a routine so that its end completes a Task.
 */
#include "sdk/routine_runner.h"

namespace Cloudmere {
namespace {

PerRun<Ref<RoutineRunnerBehaviour>> runner;

RoutineRunnerBehaviour* Runner() {
  if (!*runner) *runner = SceneObject::Create("RoutineRunner")->Add<RoutineRunnerBehaviour>();
  return *runner;
}

// Takes both by value, since it outlives the call that starts it. If it is stopped early, Complete
// isn't reached.
Routine RunAndComplete(Routine routine, Task<> task) {
  co_await routine;
  task.Complete();
}

}  // namespace

RoutineHandle RoutineRunner::StartRoutine(Routine routine) {
  return Runner()->StartRoutine(std::move(routine));
}

Task<> RoutineRunner::StartAsync(Routine routine) {
  Task<> task;
  StartRoutine(RunAndComplete(std::move(routine), task));
  return task;
}

void RoutineRunner::StopRoutine(RoutineHandle handle) { handle.Stop(); }
void RoutineRunner::StopAllRoutines() { Runner()->StopAllRoutines(); }

}  // namespace Cloudmere
