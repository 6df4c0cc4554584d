/*
 * Runs the work of smashing old furniture and connects the roles with the pieces. The set-up gives
 * each room a judge for standing furniture and one for loose debris, then counts all the debris to
 * come. Trigger events are passed to the piece they belong to, and the pieces call back when a
 * role starts, hits, throws out debris or finishes them off. Debris then goes through the lists of
 * the base class, while MoveOn sends the roles on their way. The judges are found by room id, so
 * their order must match the ids.
 */
#include "level/work/smash_furniture/step_broke_furniture.h"

#include "characters/staff_ai_base.h"
#include "characters/staff_move_controller.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "level/layer_manager.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_wave.h"
#include "level/work/smash_furniture/src_broke_furniture.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {
constexpr char kHammerSound[] = "Assets/Game/Audios/砸家具.ogg";
constexpr float kSwingSeconds = 0.8f;
constexpr float kFollowThroughSeconds = 0.25f;  // the swing goes on this long after the last hit
constexpr float kSplinterHeight = 0.5f;
}  // namespace

// Beginning

void Step_BrokeFurniture::InitConfTools() {
  // Has to exist before the pieces are set up, as each of them keeps it as the parent of its
  // debris.
  fallParentRootTrans = SceneObject::Create("掉落物父节点", LayerManager::Instance()->StepTempLayer);
  RoomClearingStep::InitConfTools();
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    // Both lists get an entry for each house, even one without furniture. OneBurstOut and
    // OneBrokeComplete use the house id as an index, so leaving one out would shift the rooms
    // after it, and at() throws for an id beyond the end.
    const auto standing = m_judgeInteractionUseObj.emplace_back(std::make_shared<JudgeInteractionUseObj>());
    m_judgeInteractionUseObjCollet.push_back(std::make_shared<JudgeInteractionUseObj>());
    // The first house that has this effect supplies it for all rooms.
    if (!splinters_) splinters_ = house.oldFurnitureParentTrans->FindChild("splinters");
    for (SceneObject* piece : house.oldFurnitureParentTrans->NeedChild(0)->Children()) {
      // Inactive pieces are left out altogether: they get no component, aren't judged and don't
      // add to the total.
      if (!piece->IsActiveSelf()) continue;
      brokeFurnitureList.emplace_back(piece->Add<Src_BrokeFurniture>())
          ->Init(fallParentRootTrans, this, house.houseId);
      standing->AddObj(piece);
    }
  }
}

void Step_BrokeFurniture::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  RoomClearingStep::Init(node, thePlayer);
  // The count needs the finished furniture list, and at this point it covers the debris of every
  // stage.
  BeginClearing(RemainingPieces());
}

void Step_BrokeFurniture::InitRole(Src_BaseRoleControl* role) {
  RoomClearingStep::InitRole(role);
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle", "move");
  driver.InitWorkTrigger("broke_furniture", "broke_move_furniture");
  driver.InitWorkTime(kSwingSeconds);
  driver.HasTool = true;
}

void Step_BrokeFurniture::ShowTools(const Src_BaseRoleControl& role) {
  role.roleToolsField->sphereTriggerTrans->SetActive(true);
  if (role.relationship != ERelationship::Dog) role.roleToolsField->hammerObj->SetActive(true);
}

// Breaking a stage doesn't change the sum. With stages of 3 and 2 pieces it starts at 5; after the
// first stage 3 pieces lie in WaitCollectedItems and 2 are still unthrown.
int Step_BrokeFurniture::RemainingPieces() const {
  int count = static_cast<int>(WaitCollectedItems.size());
  for (const Ref<Src_BrokeFurniture>& piece : brokeFurnitureList) count += piece->UnthrownCount();
  return count;
}

// Standing at a piece

int Step_BrokeFurniture::GetSrcByTriggerObj(const SceneObject* obj) const {
  const auto found =
      std::ranges::find_if(brokeFurnitureList, [obj](const auto& piece) { return piece->Object() == obj; });
  return found == brokeFurnitureList.end() ? -1 : static_cast<int>(found - brokeFurnitureList.begin());
}

Src_BrokeFurniture* Step_BrokeFurniture::StandingPieceOf(const Collider* trigger) const {
  if (trigger->Object()->tag != TagLayer::tag_InRoomPositionTip) return nullptr;
  // The trigger is a child of the piece, so its parent is what the list is searched for. A broken
  // piece counts as not found, so a late exit from it does nothing; its roles were sent on when it
  // broke.
  const int index = GetSrcByTriggerObj(trigger->Object()->Parent());
  return index >= 0 && !brokeFurnitureList[index]->IsBrokeOver() ? brokeFurnitureList[index].Get() : nullptr;
}

Src_BrokeFurniture* Step_BrokeFurniture::NearestPieceHitBy(Src_BaseRoleControl* role) const {
  Src_BrokeFurniture* nearest = nullptr;
  const auto away = [role](const Src_BrokeFurniture& piece) {
    return Distance(piece.Object()->Position(), role->Object()->Position());
  };
  for (const Ref<Src_BrokeFurniture>& piece : brokeFurnitureList) {
    // The enlarged triggers of neighbouring pieces can overlap, so a role may be able to hit
    // several. At equal distance the earlier one in the list wins.
    if (piece->IsHitBy(role) && (!nearest || away(*piece) < away(*nearest))) nearest = piece;
  }
  return nearest;
}

void Step_BrokeFurniture::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  Src_BrokeFurniture* piece = StandingPieceOf(other);
  // Whatever isn't standing furniture is left to the base class. A dog at a standing piece causes
  // neither reaction.
  if (!piece) return RoomClearingStep::SelfOnTriggerEnter(other, role);
  if (role->relationship != ERelationship::Dog) piece->SelfOnTriggerEnter(role);
}

void Step_BrokeFurniture::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (Src_BrokeFurniture* piece = StandingPieceOf(other)) {
    // The piece has to forget the role first, or MoveOn would still find it within reach and
    // return early.
    piece->SelfOnTriggerExit(role);
    MoveOn(*role, 0);
  }
}

// Ends the work at one piece and undoes the StopMove of OnPieceStarted. The given time can only
// shorten the swing: with 0.25, a remaining 0.6 becomes 0.25 but 0.1 stays. With 0 the work state
// ends at once.
void Step_BrokeFurniture::MoveOn(Src_BaseRoleControl& role, float swingSecondsLeft) const {
  if (NearestPieceHitBy(&role)) return;  // another piece is within reach
  IKAnimatorController& driver = *role.playerMoveAndAnimatorController;
  driver.time = std::min(driver.time, swingSecondsLeft);
  driver.isWorking = driver.isWorking && driver.time > 0;
  role.AIController->StartMove();
}

void Step_BrokeFurniture::SelfFixedUpdate() {
  RoomClearingStep::SelfFixedUpdate();
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) TurnToWork(*role);
}

// Turns workers towards the piece they stand at. Otherwise a companion who arrived with their back to it
// would wait for ever. The player is only turned while working.
void Step_BrokeFurniture::TurnToWork(Src_BaseRoleControl& role) const {
  if (role.isMoving() || role.IsFrozen()) return;
  if (!role.IsPlannerOn() && !role.playerMoveAndAnimatorController->isWorking) return;
  if (const Src_BrokeFurniture* piece = NearestPieceHitBy(&role)) {
    SceneObject& body = *role.Object();
    // The height is taken out, so that the worker turns on the spot and doesn't tilt towards a low
    // or high piece.
    const Quat facing = LookRotation(Flat(piece->Object()->Position() - body.Position()));
    body.SetRotation(engine::RotateTowards(body.Rotation(), facing, role.rotateSpeed * Time::StepSeconds()));
  }
}

// Called by the furniture

void Step_BrokeFurniture::OnPieceStarted(const Src_BaseRoleControl& role) {
  role.AIController->StopMove();
  // A player who is steered by the planner doesn't count as working, so the arrow isn't put off.
  if (role.IsLevelPlayer() && !role.IsPlannerOn()) NoteWork();
}

void Step_BrokeFurniture::OnPieceHit(const Src_BrokeFurniture& piece, const Src_BaseRoleControl& role) {
  // The splinters show for every worker's hit, but the sound and vibration are kept for the
  // player's own.
  EmitAt(splinters_, piece.Object()->Position() + kUp * kSplinterHeight);
  if (!role.IsLevelPlayer()) return;
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(
      piece.IsBrokeOver() ? NewConfig::data_GamePlayAudios().木箱爆开
                          : engine::LoadNow<engine::AudioClip>(kHammerSound));
}

// Enters the debris in both records: WaitCollectedItems, which RemainingPieces counts, and the
// judge of the room it came from. It must already have its rigid body, since LetFall watches it
// come to rest.
void Step_BrokeFurniture::OneBurstOut(SceneObject* obj, int roomId) {
  WaitCollectedItems.push_back(obj);
  m_judgeInteractionUseObjCollet.at(roomId)->AddObj(obj);
  LetFall(obj);
}

void Step_BrokeFurniture::OneBrokeComplete(const SceneObject* obj,
                                           std::span<const Ref<Src_BaseRoleControl>> roleList, int roomId) {
  // The room's judge is updated before the roles are released, so none of them sets off while this
  // piece still counts as work to do.
  m_judgeInteractionUseObj.at(roomId)->RemoveObj(obj);
  for (Src_BaseRoleControl* role : roleList) {
    // A role may have disappeared since it started to swing. The others finish their movement,
    // unless another piece is within reach.
    if (role) MoveOn(*role, kFollowThroughSeconds);
  }
  // The arrow was leading to this piece, so it is hidden for a while even if a companion broke it.
  if (obj == targetGuideObj.Get()) NoteWork();
}

// The end

void Step_BrokeFurniture::CleanItems() {
  // Clears the whole step at once: furniture, debris that still lies about and the loads on the
  // workers' backs.
  WorkWave& wave = WorkWave::Over(*this);
  for (const Ref<Src_BrokeFurniture>& piece : brokeFurnitureList) wave.Take(piece->Object());
  for (SceneObject* debris : fallParentRootTrans->Children()) wave.Take(debris);
  for (const auto& [role, carrier] : BackCarrierManagerDic) {
    if (role) role->roleToolsField->backParentTrans->SetActive(false);
  }
  // Sets the count to the total, although some pieces may never have been picked up.
  countForProgress = totalItemCount;
}
