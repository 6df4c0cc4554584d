#pragma once

#include "framework/engine_names.h"

class View_GameUI;

// A special order is a day in a dinosaur park, against the clock. This shows its three gifts on the progress
// bar.
class SpecLevelGameViewHandle : public Component {
 public:
  void SetGiftIcon(int idx);  // `idx` is the gift that was just won, or -1
  bool isGiftAllGet() const { return _isGiftAllGet; }

  void OnStart() override;

 private:
  Routine CheckGiftProgress();

  bool _isGiftAllGet = false;
  Ref<View_GameUI> _view_game;
};

// Runs a special order: shows the tips, then lets the clock run until the last gift is won or the time is up.
class SpecLevelBehaviour : public Component {
 public:
  // The first two do nothing on an ordinary day.
  static void CheckRoomMasterDialogueContent();  // call it after GameTaskHandler::Launch
  static void CheckSpecLevelStart();             // call it when the player has met the owner
  static int CheckGiftGetNum();                  // how many gifts the player has won so far
  static void StepEnd();                         // closes the views, which outlive the scene

  void Begin();

  float _timeCD = 0;  // seconds left

  void OnStart() override;

 private:
  void ShowTime();
  bool IsDecided() const;
  Routine CheckGamePlayTipsDestroy();
  void WithdrawOffer();
  Routine CheckTime();
  Routine CountDown();

  Ref<View_GameUI> _view_game;
  Ref<SpecLevelGameViewHandle> _gameViewHandler;
};
