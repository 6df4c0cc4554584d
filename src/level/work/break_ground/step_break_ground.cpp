/*
 * Turns plates of hard ground into rubble that is carried to the can. Init prepares the plates and
 * lists them in waitCleanTiles. A hit reaches CleanTile, which takes the plate off that list and
 * starts CheckTileSleep. After a delay the plate is in WaitCollectedItems, from where
 * CollectSceneObject loads it onto a role's carrier. The plate stays the same object on this path,
 * so the list it is in tells what may be done with it. OnFrame keeps the progress bar up to date
 * meanwhile.
 */
#include "level/work/break_ground/step_break_ground.h"

#include "characters/staff_touch_joystick.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/looping_audio_player.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_drop_handle.h"
#include "level/stage/work_wave.h"
#include "level/work/break_ground/src_on_obj_tile_affect_around_tile.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/door_stations.h"
#include "level/work/grass/open_params.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;
using engine::RigidBody;

namespace {

constexpr float kWorkHoldSeconds = 0.65f;
// The box that breaks plates. It reaches from the heels to just beyond the chisel, so that nobody stands on a
// plate that is still whole.
constexpr Vec3 kBiteCentre{0, 0.1f, 0.3f}, kBiteSize{1, 0.3f, 0.9f};
constexpr float kKnockSpeed = 2.2f;
constexpr float kWidestOnTheBack = 0.5f;
constexpr int kPiecesPerRow = 3;
constexpr float kRowFlightSeconds = 0.35f;
constexpr float kCrashSeconds = 0.5f;

}  // namespace

// Preparing the garden's container

void Step_BreakGround::Furnish(HouseGeneractor&, SceneObject* container) {
  construction::DissolveGrids(container->Child(1));
}

void Step_BreakGround::ShowWaiting(SceneObject* container) {
  container->SetActive(true);
  // GetOrAdd keeps a repeated call from adding a second collider.
  if (SceneObject* whole = container->Child(0)) whole->GetOrAdd<engine::MeshCollider>();
}

// Beginning

void Step_BreakGround::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  // Must come before InitGroundRbAndCollider, which reads the number of hops from it.
  _op = OpenParams_NotGrass::Cached();
  CarryingStep::Init(node, thePlayer);
  // Sets totalItemCount and the judge list, which the gold, the skill buffs and the companions
  // below depend on.
  InitGroundRbAndCollider();
  GoldManager::instance->Init()->SetStepAmount(totalItemCount);
  // Both names stand for one object. Through dropItemContainerTs, the base classes find the rubble
  // for the arrow and notice when none is left on the ground. It has to exist before
  // InitCompanions hands it on.
  dropItemContainerTs = _touchedContainerTs =
      SceneObject::Create("TouchedContainerTs", gardenLogic->currStepTs);
  dust_ = gardenLogic->currStepTs->FindChild("dust");
  SkillBuffDropHandle::PrepareSetSkillBuffToObj(stepJudgeInteractionUseObjList);
  InitCompanions();
  StartRoutine(IEnum_CheckArrowCommon_Obj());
}

void Step_BreakGround::InitGroundRbAndCollider() {
  gardenLogic->currStepTs->NeedChild(0)->SetActive(false);
  SceneObject* ground = gardenLogic->currStepTs->NeedChild(1);
  ground->SetActive(true);
  for (SceneObject* tile : ground->Children()) {
    tile->SetLayer(TagLayer::layer_PHY_Tile_SelfInteracted());
    tile->tag = TagLayer::tag_Tile;
    // Plates with gaps between them already have box colliders as large as their cells, so that neighbouring
    // colliders touch.
    if (!tile->Get<Collider>()) tile->Add<engine::MeshCollider>()->SetConvex(true);
    auto* body = tile->Add<RigidBody>();
    // Holds the plate in place until Smash or a neighbour's shock releases it.
    body->SetKinematic(true);
    // The plates are wedged in, so they can only move up and down.
    body->SetLocks(engine::kLockRotation | engine::kLockPositionX | engine::kLockPositionZ);
    tile->Add<CrashTileFragment>();
    // Added after the rigid body, because its OnWake looks the body up.
    tile->Add<SrcOnObj_TileAffectAroundTile>()->SetAffectNum(_op->breakGround_affectTileNum);
    waitCleanTiles.push_back(tile);
  }
  // The divisor for both halves of the progress, as each plate is to be knocked loose once and
  // thrown away once.
  totalItemCount = ground->ChildCount();
  if (totalItemCount == 0) Error("The ground has no plates.");
  m_judgeInteractionUseObj = std::make_shared<JudgeInteractionUseObj>(ground->Children());
  stepJudgeInteractionUseObjList = {m_judgeInteractionUseObj};
}

void Step_BreakGround::InitCompanions() {
  SendToCan(Add<AIStepHandler_GirlFriend>(), _touchedContainerTs)
      ->SetJudgeInteractionUseObj(stepJudgeInteractionUseObjList);
  SendToCan(Add<AIStepHandler_Dog>(), _touchedContainerTs)->SetFollowTarget(player->Object());
}

void Step_BreakGround::InitConfTools() { PlaceCanBesideDoor(*PlayManager::instance->levelLogic.at(0)); }

void Step_BreakGround::InitRole(Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = AddBackCarrier(role);
  carrier->singleLayerCapacity = kPiecesPerRow;
  carrier->jumpT = kRowFlightSeconds;
  AddThrower(role);
  // Only the player's role creates the sound. Until then the pointer is null and OnFrame returns
  // at once.
  if (role->IsLevelPlayer())
    _loopingAudioPlayer = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().破碎地面);
  const RoleToolsData& tools = *role->roleToolsField;
  tools.RecycleTrashChecker->SetActive(true);
  // A dog has a carrier and can fetch rubble, but gets no breaker and no box for breaking plates.
  if (role->relationship == ERelationship::Dog) return;

  tools.breakGroundArtObj->SetActive(true);
  // Along z the box covers 0.3 ± 0.45, so from -0.15 to 0.75.
  tools.CleanerChecker->SetLocalPosition(kBiteCentre);
  tools.CleanerChecker->Need<engine::BoxCollider>()->SetSize(kBiteSize);
  tools.CleanerChecker->SetActive(true);
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle_base", "walk_base");
  driver.InitWorkTrigger("idle_work_break_ground", "walk_work_break_ground");
  driver.InitWorkTime(kWorkHoldSeconds);
  driver.HasTool = true;
}

// The cart has no breaker, so it uses its shovel.
void Step_BreakGround::UpgradeRoleAndToolCart() {
  // Changes the player alone; the other roles keep what InitRole gave them.
  const RoleToolsData& tools = *player->roleToolsField;
  const bool rides = player->roleModel == ERoleModelType::ToolCart;
  for (const Ref<SceneObject>& part :
       {rides ? tools.mopObj : tools.breakGroundArtObj, tools.CleanerChecker, tools.RecycleTrashChecker}) {
    part->SetActive(true);
  }
  if (SceneObject* hopper = player->roleToolsLogic->Hopper()) hopper->SetActive(true);
  BackCarrierManager& carrier = *player->Need<BackCarrierManager>();
  if (rides) {
    carrier.InitCrashTilesToCart();
  } else {
    carrier.InitCrashTilesToRole();
  }
}

// At work

void Step_BreakGround::OnFrame() {
  if (!_loopingAudioPlayer) return;
  // Done every frame, so CleanTile and CheckTileSleep needn't report a newly broken plate
  // themselves.
  UpdateProgressBar();
  SetBasePlayerCurrentCapacityRatio(ShareOf(player->Need<BackCarrierManager>()->CollectedCrashTilesCount(),
                                            RoleData::BaseAndSkinData->capacity));
  // After success this is false, even if the animation still looks like work.
  const bool isWorking = !isSuccess && player->playerMoveAndAnimatorController->LooksAtWork();
  const bool isSteered = StaffTouchJoystick::CurrentRatio() > 0;
  _loopingAudioPlayer->PlayAndVibrate(hammering_.UpdateFromStick(isSteered, isWorking));
}

// With 40 plates, of which 30 are loose and 10 thrown away, the parts are 0.375 and 0.125, and the
// progress is 0.5. ThrowLastPieces relies on progressPart1 as it is refreshed here.
float Step_BreakGround::GetProgress() {
  progressPart1 = ShareOf(collectCount, totalItemCount) * kHalf;
  progressPart2 = ShareOf(throwCount(), totalItemCount) * kHalf;
  return progressPart1 + progressPart2;
}

void Step_BreakGround::CleanTile(SceneObject* tile, Src_BaseRoleControl* role) {
  // The erase finds a plate only once, so further hits, or a second role hitting the same plate,
  // can't count it twice.
  if (isSuccess || !std::erase(waitCleanTiles, tile)) return;
  // Keeps the arrow from leading the player to a plate that is already broken.
  m_judgeInteractionUseObj->RemoveObj(tile);
  role->playerMoveAndAnimatorController->EnterWorkState();
  StartRoutine(CheckTileSleep(tile, role));
}

// The plate counts as loose at once, but can't be collected during the delay because it isn't in
// WaitCollectedItems yet. The role that broke it then gets the first chance to pick it up. If that
// role's carrier is full, the piece stays in the list for a later attempt.
Routine Step_BreakGround::CheckTileSleep(Ref<SceneObject> tile, Ref<Src_BaseRoleControl> role) {
  ++collectCount;
  tile->SetParent(_touchedContainerTs);  // where companions look for rubble to fetch
  Smash(tile);
  co_await Seconds(_op->breakGround_delaySecCollectGarbage);
  // The plate may have been destroyed or the step finished during the wait.
  if (!tile || isSuccess) co_return;
  // Has to come first, since CollectSceneObject refuses pieces that aren't in this list.
  WaitCollectedItems.push_back(tile);
  if (role) CollectSceneObject(tile, role);
}

void Step_BreakGround::Smash(SceneObject* tile) {
  tile->SetLayer(TagLayer::layer_PHY_Player_Interact());  // the tools pass through rubble
  RigidBody& body = *tile->Need<RigidBody>();
  // From here on, the plate can pass its shock to the neighbours it touches, which a kinematic
  // plate doesn't do. The position locks still hold, so it hops straight up.
  body.SetKinematic(false);
  body.SetVelocity(kUp * kKnockSpeed);

  MeshRenderer& look = *tile->Need<MeshRenderer>();
  // Borrows only the mesh of the hidden child. The plate itself remains the piece that is
  // collected, with its body and collider.
  if (const SceneObject* rubble = tile->Child(0)) look.SetMesh(rubble->Need<MeshRenderer>()->GetMesh());
  if (const auto& material = MainGameScene::instance->houseGeneractor->levelConfig->mat_breakGroundObj)
    look.SetMaterial(material);
  EmitAt(dust_, tile->Position());
}

Routine Step_BreakGround::Crash(Ref<SceneObject> tile) {
  tile->Need<RigidBody>()->SetKinematic(false);
  co_await Seconds(kCrashSeconds);
  if (!tile) co_return;
  // Hides just the plate's own renderer. Deactivating the whole object would hide the rubble child
  // as well.
  tile->Need<MeshRenderer>()->SetEnabled(false);
  if (auto* collider = tile->Get<Collider>()) collider->SetEnabled(false);
  Destroy(tile->Get<RigidBody>());
  tile->NeedChild(0)->SetActive(true);
}

// The rubble

void Step_BreakGround::CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = CarrierOf(role);
  // The erase must stay last in this condition. It takes the piece off the list only when the
  // carrier can accept it, and it fails for a piece that another role has already taken.
  if (!carrier || carrier->IsFull() || carrier->IsPull || !std::erase(WaitCollectedItems, piece)) return;
  const Vec3 size = piece->Need<MeshRenderer>()->WorldBounds().Size();  // read before the carrier tilts it
  carrier->AddToBackCarrier(piece, StepData(EnumGameStepType::破碎地面).data().item_spacing,
                            /*finalScale=*/1);
  // Shrinks wide pieces to fit: one of 0.8 by 0.6 is scaled by 0.5 / 0.8 = 0.625. For one of 0.4
  // by 0.3 the factor would be 1.25, so it is capped at 1 and small pieces are never enlarged.
  piece->SetLocalScale(piece->LocalScale() * std::min(kWidestOnTheBack / std::max(size.x, size.z), 1.f));
  progressInRoom = 1 - ShareOf(WaitCollectedItems.size(), totalItemCount);
  ThrowLastPieces();
}

void Step_BreakGround::RemoveFragment(SceneObject* piece) {
  CarryingStep::RemoveFragment(piece);
  UpdateProgressBar();
}

// The end

void Step_BreakGround::CleanItems() {
  // Takes both the plates that nobody has broken and the rubble still lying on the ground.
  WorkWave& wave = WorkWave::Over(*this);
  for (SceneObject* tile : waitCleanTiles) wave.Take(tile);
  for (SceneObject* rubble : _touchedContainerTs->Children()) wave.Take(rubble);
  // With the list empty, CollectSceneObject turns down rubble that the wave has already taken.
  WaitCollectedItems.clear();
  countForProgress = totalItemCount;
}

// Clears what is left first, so that everybody cheers on bare soil even after an early finish.
void Step_BreakGround::GameSuccess() {
  CleanItems();
  CarryingStep::GameSuccess();
}
