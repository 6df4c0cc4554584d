/*
 * Finds the components that drive a member of the family when the role wakes and hands them out
 * from then on, so the getters have nothing to give before OnWake. It also gathers the floor
 * pieces of the open rooms into one list.
 */
#include "staff/people/staff_role_base.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "staff/house/staff_room.h"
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

std::vector<Ref<SceneObject>> StaffRoleBase::OpenFloors(const std::vector<Ref<StaffRoom>>& rooms,
                                                        int curLockRoomId) {
  std::vector<Ref<SceneObject>> planes;
  for (size_t i = 0; i < rooms.size(); i++) {
    const StaffRoom& room = *rooms[i];
    // Only ids below curLockRoomId count as open: with 3, room 2 passes, while room 3 and those
    // above it are left out.
    if (room.RoomId() >= curLockRoomId) continue;
    if (room.PlaneTransList().empty())
      Error("room.PlaneTrans is null room name: ", room.Object()->name, ", ", i);
    planes.insert(planes.end(), room.PlaneTransList().begin(), room.PlaneTransList().end());
  }
  return planes;
}
