/*
 * Opens and closes a door according to the colliders in the areas on its two sides. Each enter or
 * exit changes a trigger's count and calls RefreshStatus, which compares the wanted status with
 * the current one and lets RefreshAni handle animation, sound, paths and roof. ForceOpenDoor feeds
 * the same path with counts that matter only while both areas are empty. OnEnable must have run
 * before a trigger reports anything, because it gives the triggers their door.
 */
#include "staff/house/staff_door.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/navigation/nav_obstacle.h"
#include "framework/vela/tools.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"
#include "staff/house/story_roof.h"
#include "staff/wardrobe/staff_change_skin_stage.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

using enum EDoorStatus;

constexpr float kSwingSeconds = 0.7f;

}  // namespace

DESCRIBED(StaffDoorTrigger);

void StaffDoorTrigger::Init(StaffDoor* door) {
  _door = door;
  _triggerCount = 0;
}

void StaffDoorTrigger::OnTriggerEnter(Collider* other) {
  ++_triggerCount;
  _door->RefreshStatus();
}

void StaffDoorTrigger::OnTriggerExit(Collider* other) {
  --_triggerCount;
  _door->RefreshStatus();
}

void StaffDoor::Describe(Type<StaffDoor>& type) {
  type.Fields<&StaffDoor::doorType, &StaffDoor::_innerTrigger, &StaffDoor::_outTrigger>();
}
DESCRIBED(StaffDoor);

void StaffDoor::OnWake() {
  _ani = GetInChildren<engine::Animator>();
  _navObstacle = GetInChildren<engine::NavObstacle>();
}

void StaffDoor::OnEnable() {
  _innerTrigger->Init(this);
  _outTrigger->Init(this);
  // Forgets forced openings too, so a door that is enabled again starts closed.
  outOpenCount = innerOpenCount = 0;
  _doorStatus = Close;
  PlayAni("IdleClose");
  BlockPaths(false);
}

void StaffDoor::ForceOpenDoor(bool isOutToIn) {
  // Has no lasting effect while somebody is in either area, because RefreshStatus then sets both
  // counts to 0.
  ++(isOutToIn ? outOpenCount : innerOpenCount);
  RefreshStatus();
}

EDoorStatus StaffDoor::WantedStatus() const {
  int inside = _innerTrigger->TriggerCount(), outside = _outTrigger->TriggerCount();
  if (inside <= 0 && outside <= 0) {
    inside = innerOpenCount;
    outside = outOpenCount;
  }
  if (inside <= 0 && outside <= 0) return Close;
  // With Push, somebody inside gives OutOpen and somebody only outside gives InnerOpen; Pull swaps
  // the two. If both sides are occupied, the inside decides.
  return (inside > 0) == (doorType == EDoorType::Push) ? OutOpen : InnerOpen;
}

// A door that is open to one side has to close before it can open to the other.
void StaffDoor::RefreshStatus() {
  const bool isSomebodyNear = _innerTrigger->TriggerCount() > 0 || _outTrigger->TriggerCount() > 0;
  if (isSomebodyNear) outOpenCount = innerOpenCount = 0;  // the person it was forced open for has arrived
  const EDoorStatus wanted = WantedStatus();
  // Compares only closed with not closed. Somebody who walks out through a Push door opens it with
  // OutOpen; once he is only outside, InnerOpen is wanted, but the door keeps its side until both
  // areas are empty.
  if ((wanted == Close) != (_doorStatus == Close)) RefreshAni(wanted);
}

void StaffDoor::RefreshAni(EDoorStatus status) {
  // Keeps the old status, because the closing animation depends on the side to which the door was
  // open.
  const EDoorStatus before = std::exchange(_doorStatus, status);
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  // Cancels a pending BlockPaths(true). Otherwise a door that closes within 0.7 seconds of opening
  // would block paths while closed.
  _routine.Stop();
  if (status == Close) {
    PlayAni(before == InnerOpen ? "InnerClose" : before == OutOpen ? "OutClose" : "IdleClose");
    BlockPaths(false);
  } else {
    PlayAni(status == InnerOpen ? "InnerOpen" : "OutOpen");
    // The obstacle is switched on only after the leaf has had time to swing.
    _routine = Delay(this, kSwingSeconds, [this] { BlockPaths(true); });
  }
  const StaffChangeSkinStage* dressing = StaffManager::Instance()->changeSkinStage;
  if (!dressing || !dressing->Object()->IsActive())  // no sound while the wardrobe is open
    FeedBackManager::Instance()->OneShot_PlaySound(status == Close ? sounds.关门 : sounds.开门);

  // In a story the roof stays closed until somebody opens a door.
  StaffScene* house = GetInParents<StaffScene>();
  if (house && status != Close) StoryRoof::Of(house)->Open();
}

void StaffDoor::PlayAni(std::string_view name) {
  // Ignores a repeated name, so the same animation is not triggered twice in a row.
  if (!_ani || name == lastAniName) return;
  Tools::PlayTriggerAni(_ani, name);
  lastAniName = name;
}

void StaffDoor::BlockPaths(bool block) {
  if (_navObstacle) _navObstacle->SetEnabled(block && _ani);  // a door without an animator never blocks paths
}
