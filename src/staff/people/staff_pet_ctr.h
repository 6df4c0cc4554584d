#pragma once

#include <vector>

#include "staff/people/staff_role_base.h"

class StaffRoom;

// What the house asks of its pet.
class StaffPetCtr : public StaffRoleBase {
 public:
  virtual void Init(int petId) = 0;
  // It roams the rooms below `curLockRoomId`; with `init` it starts at `position`.
  virtual void SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init,
                            Vec3 position) = 0;
};
