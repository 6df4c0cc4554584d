#pragma once

#include "engine/scene/per_run.h"

// The flags of the running level. The joystick only works while the level is started and not paused, and
// playerCanTouch is set.
class GameManager {
 public:
  static void Init();

  static bool gameStart() { return gameStart_; }
  static bool gamePause() { return gamePause_; }
  static bool playerCanTouch() { return playerCanTouch_; }
  static void SetGameStart(bool started);
  static void SetGamePause(bool paused);  // raises "Game_Pause_Start" for either value
  static void SetPlayerCanTouch(bool canTouch);

  static inline engine::PerRun<bool> playerOperateOnce;  // the joystick has been moved in this level

 private:
  static void UpdateJoystick();

  static inline engine::PerRun<bool> gameStart_, gamePause_;
  static inline engine::PerRun<bool> playerCanTouch_{true};
};
