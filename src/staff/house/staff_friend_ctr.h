#pragma once

#include <vector>

#include "staff/house/staff_role_base.h"

class StaffRoom;

// The companion at home.
class StaffFriendCtr : public StaffRoleBase {
 public:
  // She strolls through the rooms below `curLockRoomId`; with `init` she has just arrived.
  virtual void SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init) = 0;
  virtual void RefreshAI() = 0;   // the furniture has changed
  virtual void StandStill() = 0;  // ends her stroll
};
