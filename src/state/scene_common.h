#pragma once

#include "framework/engine_names.h"

// The object that holds the tables, the build's switches and the feedback managers for the whole run.
class SceneCommon : public Component {
 public:
  static inline Ref<SceneCommon> instance;

  // Every scene calls this first, so that the game can start in any scene.
  static void Init();

  void OnWake() override;
};
