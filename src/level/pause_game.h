#pragma once

#include "framework/engine_names.h"

// Counts the open views that pause all roles.
class PauseGame {
 public:
  static inline PerRun<int> pauseGameViewNum;  // never below 0

  static void EnterGameInit() { pauseGameViewNum = 0; }
  static bool IsPaused() { return *pauseGameViewNum > 0; }  // for a single role, use its IsFrozen
  static void CheckPauseStatus();                           // pauses or resumes the roles
};

// Pauses all roles for as long as its view exists.
class PauseGameCom_AwakeAndDestroy : public Component {
 public:
  void OnWake() override;
  void OnDestroy() override;
};

// Pauses all roles while its panel is shown.
class PauseGameCom_EnableAndDisable : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};
