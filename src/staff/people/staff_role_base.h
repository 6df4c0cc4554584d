#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

class StaffAnimatorController;
class StaffMoveController;
class StaffRoleGenerator;
class StaffRoom;

// A member of the family: the player, the companion or the dog.
class StaffRoleBase : public Component {
 public:
  Ref<StaffRoleGenerator> generator() const;
  StaffAnimatorController* aniCtr() const;
  Ref<StaffMoveController> moveCtr() const;
  int ID() const { return _id; }  // 0 is the main character, 1 the companion; pets start at 101
  ESex DisplaySex() const;        // depends on the skins that the role wears

  // For stories. Idle makes the role stand still, Move lets the story move it.
  virtual void StartStory_Idle() = 0;
  virtual void EndStory_Idle() = 0;
  virtual void StartStory_Move() = 0;
  virtual void EndStory_Move() = 0;
  virtual void RefreshRoleSkin() = 0;

  void OnWake() override;

 protected:
  static std::vector<Ref<SceneObject>> OpenFloors(const std::vector<Ref<StaffRoom>>& rooms,
                                                  int curLockRoomId);

  Ref<StaffRoleGenerator> _generator;
  Ref<StaffAnimatorController> _aniCtr;
  Ref<StaffMoveController> _moveCtr;
  int _id = 0;
};
