#pragma once

#include "staff/people/staff_role_base.h"

namespace engine {
class VirtualCamera;
}
class StaffAIMove;

// The player at home. He follows the stick, and steps aside by himself if furniture appears where he stands.
class StaffRoleLogic : public StaffRoleBase {
 public:
  Ref<engine::VirtualCamera> vcam_move;  // the default camera, which follows the player
  Ref<engine::VirtualCamera> vcam_guide;
  Ref<engine::VirtualCamera> vcam_dialog;
  Ref<engine::VirtualCamera> vcam_furniture;

  void Init(Vec3 initPos);  // called at each arrival in a house
  void RefreshSpeed();
  void TryAIMove();  // walks to the nearest free spot

  void StartStory_Idle() override;
  void EndStory_Idle() override;
  void StartStory_Move() override;
  void EndStory_Move() override;
  void RefreshRoleSkin() override;

  static void Describe(Type<StaffRoleLogic>& type);
  void OnWake() override;
  void OnFrame() override;
  void OnDebugGui() override;
  void OnTriggerEnter(Collider* other) override;
  void OnTriggerExit(Collider* other) override;

 private:
  void FollowStick();
  void EndForceMove();

  Ref<StaffAIMove> _aiMove;  // null until he first has to step aside
  bool _isForceMove = false;
  int _triggerCount = 0;  // number of pieces of furniture that he stands in
};
