/*
 * Controls the companion by steering her StaffAIRandomMove. SetMovePlane turns the open rooms into
 * floors to stroll on, and the story methods take the strolling away and give it back. Each
 * StartStory method needs the EndStory method of its own kind, since the two kinds switch
 * different things off.
 */
#include "staff/people/staff_friend_ctr.h"

#include "characters/staff_move_controller.h"
#include "characters/staff_role_generator.h"
#include "engine/assets/describe.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_ai_random_move.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_role_logic.h"

namespace {
constexpr int kFriendId = 1;
}

DESCRIBED(StaffFriendCtr);

void StaffFriendCtr::OnWake() {
  StaffRoleBase::OnWake();
  _npcAI = Get<StaffAIRandomMove>();
  _id = kFriendId;
  _generator->Init(_id, /*isShowDisplay=*/true, /*colourName=*/"");
}

// Finds the components that StaffAIRandomMove has added, because it may wake after this component.
void StaffFriendCtr::OnStart() {
  if (!_aniCtr) _aniCtr = Get<StaffAnimatorController>();
  if (!_moveCtr) _moveCtr = Get<StaffMoveController>();
}

StaffAIRandomMove* StaffFriendCtr::npcAI() const { return _npcAI; }

void StaffFriendCtr::SetMovePlane(const std::vector<Ref<StaffRoom>>& rooms, int curLockRoomId, bool init) {
  StaffAIRandomMove::Planes planes = OpenFloors(rooms, curLockRoomId);
  // Without `init` only the list changes, so a walk that has begun goes on to its old target.
  if (!init) return _npcAI->SetMovePlane(std::move(planes));

  const Vec3 player = StaffManager::Instance()->roleLogic->Object()->Position();
  // Uses her own height for the target, so she doesn't tilt up or down.
  Object()->LookAt({player.x, Object()->Position().y, player.z});
  _npcAI->Init(_id, 0, std::move(planes));
}

void StaffFriendCtr::SetTargetPosition(Vec3 position) { _npcAI->SetDestination(position); }
void StaffFriendCtr::RefreshAI() { _npcAI->RefreshAI(); }

void StaffFriendCtr::StandStill() {
  _npcAI->aiBase()->ForceEndMove();
  // Idle also draws a new waiting time, after which she strolls on.
  _npcAI->RefreshStatus(EAIStatus::Idle);
}

void StaffFriendCtr::RefreshRoleSkin() {
  _generator->RefreshRoleSkin();
  // The speed depends on the skin, so it is looked up again after the change.
  _npcAI->RefreshSpeed();
}

void StaffFriendCtr::SetStrolling(bool strolls) {
  SetEnabled(strolls);
  // A spot search that ends while this is off drops its result, so it can't interfere with the
  // story.
  _npcAI->SetEnabled(strolls);
}

void StaffFriendCtr::StartStory_Idle() {
  SetStrolling(false);
  // Here the move controller goes off too, as she stays in place. StartStory_Move leaves it on and
  // only discards her path.
  _npcAI->moveCtr()->SetEnabled(false);
  _npcAI->aiBase()->StopMove();
}

void StaffFriendCtr::EndStory_Idle() {
  SetStrolling(true);
  _npcAI->moveCtr()->SetEnabled(true);
  _npcAI->aiBase()->StartMove();
}

void StaffFriendCtr::StartStory_Move() {
  SetStrolling(false);
  _npcAI->aiBase()->ForceEndMove();
}

void StaffFriendCtr::EndStory_Move() {
  SetStrolling(true);
  _npcAI->RefreshSpeed();  // the story may have changed the speed
}
