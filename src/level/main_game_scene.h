#pragma once

#include "framework/engine_names.h"
#include "state/game_config.h"

// The root of the level scene.
class MainGameScene : public Component {
 public:
  static inline Ref<MainGameScene> instance;

  ESwitchType TestModel = ESwitchType::Close;  // Open: the scene runs on its test values
  bool isOpen_SpecLevel = false;
  int SpecLevel = 1;

  static void Describe(Type<MainGameScene>& type);
  void OnWake() override;
};
