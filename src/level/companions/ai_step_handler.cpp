/*
 * Gives the companions a Com_AI each, set up with the places, containers and judges of the current
 * work. The setters only store their values and return the handler for chaining. Nothing reaches a
 * role before OnStart, so a setter called later has no effect on the roles handled there. One
 * handler picks friends and employees from the player's list, the other picks dogs; both use AddAI
 * for the shared settings and then add their own.
 */
#include "level/companions/ai_step_handler.h"

#include "level/companions/ai_dog_behaviours.h"
#include "level/companions/com_ai.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "state/game_config.h"

namespace {

// Seconds between two rounds of picking up.
constexpr float kFriendCollectWait = 10;
// A twentieth of the friends' wait, so a dog begins its next round almost at once.
constexpr float kDogCollectWait = 0.5f;

bool IsCompanion(const Src_PlayerControl& role, ERelationship relationship) {
  return role.IsPlannerOn() && !role.IsLevelPlayer() && role.relationship == relationship;
}

}  // namespace

AIStepHandler* AIStepHandler::SetClearBagLocation(SceneObject* trigger, SceneObject* container) {
  _clearBagLocationTs = trigger;
  _cleanBagItemContainerTs = container;
  return this;
}

AIStepHandler* AIStepHandler::SetClearBagLocation(std::vector<Vec3> positions, SceneObject* container) {
  _list_clearBagLocationTs = std::move(positions);
  // Both overloads write this field, so the later call decides the container, while the trigger
  // and the positions are kept side by side.
  _cleanBagItemContainerTs = container;
  return this;
}

AIStepHandler* AIStepHandler::SetSupplyLocation(SceneObject* trigger, bool finalNeedFull) {
  _supplyLocationTs = trigger;
  _supplyFinalNeedFull = finalNeedFull;
  return this;
}

AIStepHandler* AIStepHandler::SetCollectItem(SceneObject* container) {
  _collectItemContainerTs = container;
  return this;
}

AIStepHandler* AIStepHandler::SetHandLocation(SceneObject* toolBox) {
  _toolBoxLocationTs = toolBox;
  return this;
}

AIStepHandler* AIStepHandler::SetJudgeInteractionUseCell(CellJudges judges) {
  _judgeUseCellList = std::move(judges);
  return this;
}

AIStepHandler* AIStepHandler::SetJudgeInteractionUseObj(ObjJudges judges) {
  _judgeUseObjList = std::move(judges);
  return this;
}

AIStepHandler* AIStepHandler::SetCutGrassWallWork(SceneObject* workArea) {
  _workTriggerAreaTs = workArea;
  return this;
}

AIStepHandler* AIStepHandler::SetFollowTarget(SceneObject* target) {
  _followTargetTs = target;
  return this;
}

Com_AI* AIStepHandler::AddAI(Src_PlayerControl* role, bool dumpsAtOnce, float collectWaitSeconds) const {
  // The shared settings are passed on even if their setters were never called, so Com_AI has to
  // cope with places that the work doesn't have.
  return role->Add<Com_AI>()
      ->SetRole(role)
      ->SetClearBagLocation(_clearBagLocationTs, _cleanBagItemContainerTs, dumpsAtOnce)
      ->SetClearBagLocation(_list_clearBagLocationTs, _cleanBagItemContainerTs, dumpsAtOnce)
      ->SetSupplyLocation(_supplyLocationTs, _supplyFinalNeedFull)
      ->SetJudgeInteractionUseCell(_judgeUseCellList)
      ->SetJudgeInteractionUseObj(_judgeUseObjList)
      ->SetCheckNeedCollect(_collectItemContainerTs, collectWaitSeconds)
      ->SetHandLocation(_toolBoxLocationTs);
}

void AIStepHandler_GirlFriend::OnStart() {
  for (const Ref<Src_PlayerControl> role : PlayManager::instance->player->listPlayerAndEmployee) {
    // IsCompanion turns down the level's player, so automatic play needs a condition of its own to
    // give that role the same AI.
    if (IsCompanion(*role, ERelationship::Friend) || IsCompanion(*role, ERelationship::Employee) ||
        (GameTest::s_isPlayAuto && role->IsLevelPlayer())) {
      // Only these roles receive the work area; the dog handler doesn't pass it on, even if it was
      // set.
      AddAI(role, /*dumpsAtOnce=*/false, kFriendCollectWait)->SetCutGrassWallWork(_workTriggerAreaTs);
    }
  }
}

void AIStepHandler_Dog::OnStart() {
  for (const Ref<Src_PlayerControl> role : PlayManager::instance->player->listPlayerAndEmployee) {
    if (!IsCompanion(*role, ERelationship::Dog)) continue;
    AddAI(role, /*dumpsAtOnce=*/true, kDogCollectWait)
        ->SetFollowTarget(_followTargetTs)
        ->SetDogAddGrassWork(_isOpen_dogAddGrassWork)
        ->SetDogPolishWork(_isOpen_dogPolishWork)
        ->SetDogShovelWork(_isOpen_dogShovelWork);
    role->Object()->Need<AICom_DogAniBehaviour>()->SetNoHideBones(_noHideBones);
    if (_isOpen_dogCheckTilingFurniture) role->Add<AICom_DogCheckTilingFurniture>();
  }
}
