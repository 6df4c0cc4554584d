/*
 * Controls the dog: its model, the floors it may roam and its part in stories, while
 * StaffPetRandomAction runs its day. Init must come before the other methods, because it fetches
 * that component and creates the first model. As with the companion, each StartStory method needs
 * its own EndStory method.
 */
#include "staff/people/staff_pet_ctr.h"

#include "characters/staff_move_controller.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_pet_random_action.h"

namespace {
constexpr int kFirstBreed = 101, kSecondBreed = 102;
}

void StaffPetCtr::Describe(Type<StaffPetCtr>& type) {
  type.Fields<&StaffPetCtr::dogModel, &StaffPetCtr::dog101, &StaffPetCtr::dog102, &StaffPetCtr::dog103>();
}
DESCRIBED(StaffPetCtr);

StaffPetCtr* StaffPetCtr::Init(int id) {
  _id = id;
  _npcAI = Need<StaffPetRandomAction>();
  ChangeSkin(id);
  return this;
}

void StaffPetCtr::ChangeSkin(int id) {
  // The old model must be gone at once: InitAnimator searches the children for an animator and
  // could otherwise find the old one.
  DestroyNow(dogModel.Get());
  // 101 and 102 select their own models, and every other id gets `dog103`.
  dogModel = Copy(id == kFirstBreed ? dog101 : id == kSecondBreed ? dog102 : dog103, Object());
  dogModel->SetLocalPosition(kZero);
  dogModel->SetLocalRotation(kNoRotation);
  _aniCtr->InitAnimator();
}

void StaffPetCtr::SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init,
                               Vec3 initPos) {
  StaffPetRandomAction::Planes planes = OpenFloors(rooms, curLockRoomId);
  if (init) {
    // An `initPos` of zero stands for a random spot on one of the floors.
    _npcAI->Init(_id, 0, std::move(planes), initPos);
  } else {
    _npcAI->SetMovePlane(std::move(planes));
  }
}

void StaffPetCtr::RefreshAI() { _npcAI->RefreshAI(); }
Ref<StaffPetRandomAction> StaffPetCtr::npcAI() const { return _npcAI; }

void StaffPetCtr::SetRoaming(bool roams) {
  SetEnabled(roams);
  _npcAI->SetEnabled(roams);
}

void StaffPetCtr::StartStory_Idle() {
  SetRoaming(false);
  // EndStory_Move doesn't switch this on again; only EndStory_Idle does.
  _moveCtr->SetEnabled(false);
  _npcAI->aiBase()->StopMove();
}

void StaffPetCtr::EndStory_Idle() {
  SetRoaming(true);
  _moveCtr->SetEnabled(true);
  _npcAI->aiBase()->StartMove();
}

void StaffPetCtr::StartStory_Move() {
  SetRoaming(false);
  _npcAI->aiBase()->ForceEndMove();
}

void StaffPetCtr::EndStory_Move() {
  SetRoaming(true);
  _npcAI->RefreshSpeed();  // the story may have changed the speed
  // Replaces whatever the dog was doing before the story with the walk to its kennel.
  _npcAI->GoToPetHouse();
}
