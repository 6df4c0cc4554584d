#pragma once

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

namespace Cloudmere {

// Runs routines that belong to no scene object. They continue across scene loads.
class RoutineRunner {
 public:
  static RoutineHandle StartRoutine(Routine routine);
  static Task<> StartAsync(Routine routine);  // completes when the routine has ended
  static void StopRoutine(RoutineHandle handle);
  static void StopAllRoutines();
};

class RoutineRunnerBehaviour : public Component {
 public:
  HandlerList<> onDestroy;

 private:
  void OnWake() override { Object()->KeepAcrossScenes(); }
  void OnDestroy() override { onDestroy.Run(); }
};

}  // namespace Cloudmere

using Cloudmere::RoutineRunner;
