#pragma once

#include "framework/engine_names.h"

// The way to the special orders, above the mailbox: locked, ready or waiting for the next one.
class StaffUI_SpecialOrderButton : public Component {
 public:
  void Init();  // looks at the save again
  void ShowSpecialOrderUI();
  static int WaitSeconds();     // from one order to the next free one
  static void InitAtMailbox();  // that of the present house, if it has one

  Ref<SceneObject> unlock_obj, lock_obj, countdown_obj;
  Ref<SceneObject> mail_lock_obj;  // the mailbox itself takes taps too

  static void Describe(Type<StaffUI_SpecialOrderButton>& type);
  void OnWake() override;
  void OnEnable() override;
  void OnLateFrame() override;

 private:
  void ShowReady(bool ready);
  Routine CountDown(int countingSeconds);

  RoutineHandle countingDown;
};
