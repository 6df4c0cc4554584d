/*
 * Uses trigger colliders to tell which room the player is in and to keep furniture from closing on
 * a character. The room triggers share one list of touched rooms and report its front entry to
 * StaffManager after each change. A furniture trigger counts the characters inside it, turns solid
 * once its time is up and the count is zero, and then removes itself.
 */
#include "staff/house/staff_triggers.h"

#include "engine/debug/debug_draw.h"
#include "engine/physics/character_capsule.h"
#include "staff/activities/side_activities.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "state/game_config.h"

namespace {

bool IsPlayersDetector(const Collider* collider) {
  return collider && collider->Object()->Parent() == StaffManager::Instance()->roleLogic->Object();
}

bool IsCharacter(const Collider* collider) { return dynamic_cast<const engine::CharacterCapsule*>(collider); }

}  // namespace

void StaffRoomTrigger::OnTriggerEnter(Collider* other) {
  if (!IsPlayersDetector(other)) return;
  roomTriggerIdList->push_back(_roomId);
  TellHub();
  MetaHandler::SceneAnimal::Sender::EnterOrExitRoom(_roomId, true);
}

void StaffRoomTrigger::OnTriggerExit(Collider* other) {
  if (!IsPlayersDetector(other)) return;
  // Removes a single entry, so a room with several touching triggers stays listed until the last
  // is left. After entering 3 and then 5, leaving 3 makes 5 the current room.
  if (const auto entry = std::ranges::find(*roomTriggerIdList, _roomId); entry != roomTriggerIdList->end()) {
    roomTriggerIdList->erase(entry);
  }
  TellHub();
  MetaHandler::SceneAnimal::Sender::EnterOrExitRoom(_roomId, false);
}

// Draws the trigger in a different shade for each room: red for ids below 10, yellow for the others.
void StaffRoomTrigger::OnDebugGui() {
  if (!GameConfig::IsDebugOpen()) return;
  const float shade = 1 - 0.1f * (_roomId < 10 ? _roomId : _roomId - 10);
  const Bounds box = Need<Collider>()->WorldBounds();
  engine::DebugDraw::Box(box.Centre(), box.Size(),
                         _roomId < 10 ? Color{shade, 0, 0, 0.5f} : Color{1, shade, 0, 0.5f});
}

void StaffRoomTrigger::TellHub() {
  const int roomId = roomTriggerIdList->empty() ? -1 : roomTriggerIdList->front();
  StaffManager::Instance()->SetPlayerInRoomId(roomId);
  Log("player enter room 1 ", roomId);
}

void StaffFurnitureTrigger::OnStart() {
  _collider = Get<engine::BoxCollider>();
  LetPass();
}

void StaffFurnitureTrigger::LetPass() {
  // A repeated call starts the time afresh. Without a collider, as before OnStart has fetched it,
  // nothing is started.
  passing_.Stop();
  if (_collider) passing_ = StartRoutine(aaa());
}

Routine StaffFurnitureTrigger::aaa() {
  _collider->SetTrigger(true);
  co_await Seconds(passableSeconds);
  TryClose();
}

void StaffFurnitureTrigger::OnTriggerEnter(Collider* other) {
  if (IsCharacter(other)) ++_triggerCount;
}

void StaffFurnitureTrigger::OnTriggerExit(Collider* other) {
  if (!IsCharacter(other)) return;
  --_triggerCount;
  // While the time is still running, aaa makes this call itself at its end.
  if (!passing_.IsRunning()) TryClose();
}

void StaffFurnitureTrigger::TryClose() {
  if (_triggerCount > 0) return;
  _collider->SetTrigger(false);
  Destroy(this);
}
