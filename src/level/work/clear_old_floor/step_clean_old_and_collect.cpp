#include "level/work/clear_old_floor/step_clean_old_and_collect.h"

#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/looping_audio_player.h"
#include "level/plot/level_config_data.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_wave.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/door_stations.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;
using engine::RigidBody;

namespace {

constexpr char kTearingSound[] = "Assets/Game/Audios/撬地板.ogg";

// The box that breaks tiles. It reaches from the toes to the blade, so that nobody stands on a tile that is
// still in place.
constexpr Vec3 kBiteCentre{0, 0, -0.5f}, kBiteSize{0.6f, 0.3f, 1.1f};

constexpr float kCrashSeconds = 0.5f;
constexpr float kLiftSpeed = 2.6f;  // chosen so that the tile lands just as it shatters
constexpr float kTiltSpeed = 0.9f;  // radians per second
constexpr Vec3 kScatter{0.9f, 1.5f, 0.9f};
constexpr float kMaxSpin = 3;
constexpr float kSamePlace = 0.1f;

}  // namespace

// Beginning

void Step_CleanOldAndCollect::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  RoomClearingStep::Init(node, thePlayer);
  m_judgeInteractionUseObj = {std::make_shared<JudgeInteractionUseObj>()};
  m_judgeInteractionUseObjCollet = {std::make_shared<JudgeInteractionUseObj>()};
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    for (SceneObject* tile : house.cleanTileParentTrans->Children()) AddTile(tile);
  }
  Log("地砖碎块 ", WaitCollectedItems.size());
  BeginClearing(RemainingPieces());

  scrape_ = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().铲草皮);
  if (const SceneObject* container = gardenLogic->currStepTs) {
    dust_ = container->FindChild("dust");
    if (const SceneObject* looks = container->FindChild("looks")) TakeLooksFrom(*looks);
  }
}

void Step_CleanOldAndCollect::AddTile(SceneObject* tile) {
  if (!tile->IsActive()) return;
  waitCleanTiles.push_back(tile);
  m_judgeInteractionUseObj.front()->AddObj(tile);
  for (auto* fragment : tile->GetAllInChildren<CrashTileFragment>(true))
    WaitCollectedItems.push_back(fragment->Object());
}

// Gives each tile the appearance of the object at its position in `looks`, so that no two tiles of an old
// floor look the same.
void Step_CleanOldAndCollect::TakeLooksFrom(const SceneObject& looks) {
  for (const MeshRenderer* look : looks.GetAllInChildren<MeshRenderer>(true)) {
    const auto found = std::ranges::find_if(waitCleanTiles, [&](const Ref<SceneObject>& tile) {
      return Length(Flat(tile->Position() - look->Object()->Position())) < kSamePlace;
    });
    if (found == waitCleanTiles.end()) continue;
    SceneObject& tile = **found;
    tile.SetRotation(look->Object()->Rotation());
    tile.SetLocalScale(look->Object()->WorldScale());
    tile.Need<MeshRenderer>()->SetMesh(look->GetMesh());
    for (MeshRenderer* part : tile.GetAllInChildren<MeshRenderer>(true)) part->SetTint(look->Tint());
  }
}

void Step_CleanOldAndCollect::InitRole(Src_BaseRoleControl* role) {
  RoomClearingStep::InitRole(role);
  auto& edge = *role->roleToolsField->CleanerChecker->Need<engine::BoxCollider>();
  edge.SetCentre(kBiteCentre);
  edge.SetSize(kBiteSize);
  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle", "move_with_tool");
  driver.InitWorkTrigger("idle", "work");
  driver.InitWorkTime("移动_涂地", "");
  driver.HasTool = true;
}

void Step_CleanOldAndCollect::ShowTools(const Src_BaseRoleControl& role) {
  const RoleToolsData& tools = *role.roleToolsField;
  tools.RecycleTrashChecker->SetActive(true);
  if (role.relationship == ERelationship::Dog) return;
  tools.mopObj->SetActive(true);
  tools.CleanerChecker->SetActive(true);
}

// At work

void Step_CleanOldAndCollect::OnFrame() {
  if (!scrape_) return;
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    Debouncer& scraping = scraping_[role->ID];
    const bool isWorking = !isSuccess && role->playerMoveAndAnimatorController->LooksAtWork();
    const bool scrapes = scraping.UpdateFromStick(role->isMoving(), isWorking);
    if (role->IsLevelPlayer()) scrape_->Play(scrapes);
    if (SceneObject* trail = role->roleToolsField->mopParticleObj) trail->SetActive(scrapes);
  }
}

void Step_CleanOldAndCollect::CleanTile(SceneObject* waitCleanTile, Src_BaseRoleControl* role) {
  // The blade can also reach tiles behind a wall.
  if (!IsRoleInRoom(role) && !IsInDoorway(*this, role->Object()->Position())) return;
  if (isSuccess || !std::erase(waitCleanTiles, waitCleanTile)) return;
  // Crash must run before the push below, because it makes the tile movable.
  StartRoutine(Crash(waitCleanTile));
  RigidBody& body = *waitCleanTile->Need<RigidBody>();
  body.SetVelocity(kUp * kLiftSpeed);
  body.SetAngularVelocity(role->Object()->Right() * kTiltSpeed);
  EmitAt(dust_, waitCleanTile->Position());

  role->playerMoveAndAnimatorController->EnterWorkState();
  m_judgeInteractionUseObj.front()->RemoveObj(waitCleanTile);
  m_judgeInteractionUseObjCollet.front()->AddObjs(waitCleanTile->NeedChild(0)->Children());
  if (!role->IsLevelPlayer()) return;
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(engine::LoadNow<engine::AudioClip>(kTearingSound));
  if (!role->IsPlannerOn()) NoteWork();
}

Routine Step_CleanOldAndCollect::Crash(Ref<SceneObject> waitCleanTile) {
  waitCleanTile->SetLayer(TagLayer::layer_PHY_Tile());  // the shovel passes through loose tiles
  waitCleanTile->Need<RigidBody>()->SetKinematic(false);
  co_await Seconds(kCrashSeconds);
  if (!waitCleanTile || isSuccess) co_return;
  waitCleanTile->Need<MeshRenderer>()->SetEnabled(false);
  waitCleanTile->Need<Collider>()->SetEnabled(false);
  DestroyNow(waitCleanTile->Get<RigidBody>());

  // The fragments become siblings of the tile. The tile is stretched to fit the room, so its children would
  // change shape when they turn.
  SceneObject* fragments = waitCleanTile->NeedChild(0);
  fragments->SetActive(true);
  while (fragments->ChildCount() > 0) {
    SceneObject* fragment = fragments->NeedChild(0);
    fragment->SetParent(waitCleanTile->Parent());
    RigidBody& body = *fragment->Need<RigidBody>();
    body.SetVelocity((Normalise(Flat(fragment->Position() - fragments->Position())) + kUp) * kScatter);
    body.SetAngularVelocity(kUp * Random::Range(-kMaxSpin, kMaxSpin));
    LetFall(fragment);
  }
}

// The end

// Takes away what is left, so that everybody cheers on a bare floor even after an early finish.
void Step_CleanOldAndCollect::CleanItems() {
  WorkWave& wave = WorkWave::Over(*this);
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    for (SceneObject* tile : house.cleanTileParentTrans->Children()) wave.Take(tile);
  }
  countForProgress = totalItemCount;
}
