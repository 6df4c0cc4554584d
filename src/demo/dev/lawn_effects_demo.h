#pragma once

#include "framework/engine_names.h"

// Starts a day with shrubs, and shows buttons for the grass handlers that need a running level. It changes
// the saved day, and ends with that level.
class LawnEffectsDemo : public Component {
 public:
  void OnStart() override { StartRoutine(AccompanyLevel()); }
  void OnDebugGui() override;

 private:
  Routine AccompanyLevel();
  Routine PileAndCollectCash();
  Routine SowBlades();

  Ref<SceneObject> handlers_;  // in the level's scene, once it runs
};
