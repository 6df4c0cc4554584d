/*
 * Keeps the level's flags and works out the joystick's state again after each change, so the
 * setters can be called in any order. Init uses the same setters, so it raises the pause event
 * too.
 */
#include "level/game_manager.h"

#include "characters/staff_touch_joystick.h"
#include "framework/tessel/event_system.h"

void GameManager::Init() {
  SetGameStart(false);
  SetGamePause(false);
  SetPlayerCanTouch(true);
  playerOperateOnce = false;
}

void GameManager::SetGameStart(bool started) {
  gameStart_ = started;
  UpdateJoystick();
}

void GameManager::SetGamePause(bool paused) {
  gamePause_ = paused;
  Log("游戏暂停:", paused);
  EventSystem::goEvent("Game_Pause_Start");
  UpdateJoystick();
}

void GameManager::SetPlayerCanTouch(bool canTouch) {
  playerCanTouch_ = canTouch;
  UpdateJoystick();
}

void GameManager::UpdateJoystick() {
  StaffTouchJoystick::SetCanTouch(gameStart() && !gamePause() && playerCanTouch());
}
