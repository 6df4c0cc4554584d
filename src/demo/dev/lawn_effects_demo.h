#pragma once

#include "framework/engine_names.h"

// Starts a day with shrubs, and shows buttons for the grass handlers that need a running level. It changes
// the saved day, and is destroyed when the level ends.
class LawnEffectsDemo : public Component {
 public:
  void OnStart() override { StartRoutine(AccompanyLevel()); }
  void OnDebugGui() override;

 private:
  Routine AccompanyLevel();
  Routine PileAndCollectCash();
  Routine SowBlades();

  Ref<SceneObject> handlers_;  // the grass handlers, created once the level runs
};
