#include "staff/people/staff_role_base.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "staff/people/staff_animator_controller.h"
#include "state/save/staff_save_data.h"

Ref<StaffRoleGenerator> StaffRoleBase::generator() const { return _generator; }
StaffAnimatorController* StaffRoleBase::aniCtr() const { return _aniCtr; }
Ref<StaffMoveController> StaffRoleBase::moveCtr() const { return _moveCtr; }
ESex StaffRoleBase::DisplaySex() const { return StaffSaveData::GetDisplaySexById(_id); }

void StaffRoleBase::OnWake() {
  _aniCtr = Get<StaffAnimatorController>();
  _moveCtr = Get<StaffMoveController>();
  _generator = GetInChildren<StaffRoleGenerator>();
}
