#pragma once

#include <vector>

#include "staff/people/staff_role_base.h"

class StaffPetRandomAction;

// The dog at home.
class StaffPetCtr : public StaffRoleBase {
 public:
  StaffPetCtr* Init(int id);
  void ChangeSkin(int id);  // `id` selects the breed
  // The dog roams the open rooms, those with ids below `curLockRoomId`. `init` also puts it at `initPos`.
  void SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init, Vec3 initPos);
  void RefreshAI();

  Ref<StaffPetRandomAction> npcAI() const;

  void StartStory_Idle() override;
  void EndStory_Idle() override;
  void StartStory_Move() override;
  void EndStory_Move() override;
  void RefreshRoleSkin() override {}  // dogs wear nothing

  static void Describe(Type<StaffPetCtr>& type);

 private:
  void SetRoaming(bool roams);

  Ref<StaffPetRandomAction> _npcAI;
  Ref<SceneObject> dogModel;
  std::shared_ptr<Template> dog101, dog102, dog103;
};
