#pragma once

#include "framework/engine_names.h"

// The way to the special orders, above the mailbox.
class StaffUI_SpecialOrderButton : public Component {
 public:
  Ref<SceneObject> unlock_obj, lock_obj;

  static void Describe(Type<StaffUI_SpecialOrderButton>& type);
};
