#pragma once

#include "framework/engine_names.h"
#include "state/enums.h"

class BaseStepClass;
class Src_PlayerControl;

// Drives the level that is being played.
class PlayManager : public Component {
 public:
  static inline Ref<PlayManager> instance;

  EnumGameStepType currentStepType = EnumGameStepType::None;
  Ref<BaseStepClass> currentStepClass;  // none in a mini-game and for a kind without work
  Ref<Src_PlayerControl> player;

  void OnWake() override { instance = this; }
};
