#pragma once

#include "framework/engine_names.h"

// The object that carries the tables, the switches and the feedback through the whole run.
class SceneCommon : public Component {
 public:
  static inline Ref<SceneCommon> instance;

  // Every scene calls this first, so that each can be the first of a run.
  static void Init();

  void OnWake() override;
};
