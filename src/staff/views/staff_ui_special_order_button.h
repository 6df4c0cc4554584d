#pragma once

#include "framework/engine_names.h"

// The button above the mailbox that opens the special orders: locked, ready, or waiting for the next order.
class StaffUI_SpecialOrderButton : public Component {
 public:
  void Init();  // updates the button from the save
  void ShowSpecialOrderUI();
  static int WaitSeconds();     // seconds from one order to the next free one
  static void InitAtMailbox();  // updates the current house's button, if any

  Ref<SceneObject> unlock_obj, lock_obj, countdown_obj;
  Ref<SceneObject> mail_lock_obj;  // on the mailbox itself; a tap on it also opens the orders

  static void Describe(Type<StaffUI_SpecialOrderButton>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  void ShowReady(bool ready);
  Routine CountDown(int countingSeconds);

  RoutineHandle countingDown;
};
