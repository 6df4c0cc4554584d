#pragma once

#include "framework/vela/singleton.h"

struct 混色配置表_Entity;

// Creates the colour game. It is on the level scene's root when a colour task replaces the day's work.
class MiniGameManager : public SingletonBehaviour<MiniGameManager> {
 public:
  void InitMiniGame();
  void Clear() {}  // everything it created is destroyed with the scene

  const 混色配置表_Entity* colormix = nullptr;

  void OnWake() override;
};
