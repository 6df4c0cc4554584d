#pragma once

#include <vector>

#include "staff/people/staff_role_base.h"

class StaffAIRandomMove;
class StaffRoom;

// The companion at home.
class StaffFriendCtr : public StaffRoleBase {
 public:
  // She strolls through the open rooms, those with ids below `curLockRoomId`. `init` also puts her on a
  // random spot.
  void SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init);
  void SetTargetPosition(Vec3 position);
  void RefreshAI();   // call it when the furniture has changed
  void StandStill();  // ends the companion's stroll

  StaffAIRandomMove* npcAI() const;

  void StartStory_Idle() override;
  void EndStory_Idle() override;
  void StartStory_Move() override;
  void EndStory_Move() override;
  void RefreshRoleSkin() override;

  void OnWake() override;
  void OnStart() override;

 private:
  void SetStrolling(bool strolls);

  Ref<StaffAIRandomMove> _npcAI;
};
