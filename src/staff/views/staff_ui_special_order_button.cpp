#include "staff/views/staff_ui_special_order_button.h"

#include "engine/assets/describe.h"

void StaffUI_SpecialOrderButton::Describe(Type<StaffUI_SpecialOrderButton>& type) {
  type.Field("unlock_obj", &StaffUI_SpecialOrderButton::unlock_obj);
  type.Field("lock_obj", &StaffUI_SpecialOrderButton::lock_obj);
}
DESCRIBED(StaffUI_SpecialOrderButton);
