/*
 * Runs the vacuuming of garbage into the workers' bags and its delivery to the can. A touched
 * piece passes through CollectSceneObject to ForceCollectSceneObject, which takes it off the floor
 * and bags it; RecoverGoods later empties the bags and pays for them. WaitCollectedItems is the
 * list of what still lies on the floor, and the judge and phyObjList have to agree with it, so
 * removals go through TakeFromFloor. Progress is made up of two halves, one for collecting and one
 * for throwing away.
 */
#include "level/work/collect_garbage/step_collect_garbage.h"

#include "characters/staff_ai_base.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "framework/tag_layer.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/level_goods.h"
#include "level/looping_audio_player.h"
#include "level/main_game_scene.h"
#include "level/physics_manager.h"
#include "level/play_manager.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/plot/pieces.h"
#include "level/plot/saved_positions.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/garbage_bag_manager.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/role_tools_logic.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_drop_handle.h"
#include "level/stage/work_wave.h"
#include "level/views/view_game_ui.h"
#include "level/work/collect_garbage/dusty_floor.h"
#include "level/work/crash_tile_fragment.h"
#include "state/game_config.h"
#include "state/role_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

using engine::RigidBody;

namespace {

constexpr float kLaneRadius = 0.75f;  // radius cleaned around the nozzle if RecycleTrashChecker's scale is 1
constexpr float kDropCheckSeconds = 10;
constexpr float kOutOfTheWorld = -1;
// Relative to the room's garbageParentTrans, whereas kOutOfTheWorld is a height in the world.
constexpr float kBelowTheRoom = -2;
// Compared with a squared distance, so the radius itself is about 1.73.
constexpr float kSquaredDoorwayRadius = 3;
constexpr size_t kMaxWokenPieces = 200;
constexpr int kRestChecksPerFrame = 1000;

const HouseGeneractor& Builder() { return *MainGameScene::instance->houseGeneractor; }

// Does nothing for null or for a piece without a body, so callers needn't check.
void SetDynamic(const SceneObject* piece, bool dynamic) {
  auto* body = piece ? piece->Get<RigidBody>() : nullptr;
  if (!body) return;
  body->SetKinematic(!dynamic);
  body->SetUseGravity(dynamic);
}

bool IsOutOfPlace(const SceneObject& piece, const LevelHouseData& house) {
  const Vec3 offset = piece.Position() - house.garbageParentTrans->Position();
  // Measured from the centre: in a house 6 wide, a piece at 3.1 is out and one at exactly 3 is
  // still in.
  if (std::abs(offset.x) > house.houseSize.x / 2 || std::abs(offset.z) > house.houseSize.z / 2) return true;
  const Vec3 fromDoor = piece.Position() - Builder().doors.at(0)->Position();
  // Only house 0 keeps its doorway free. A piece 1.7 from the first door gives 2.89 and is out;
  // one at 1.8 gives 3.24 and stays.
  return offset.y < kBelowTheRoom ||
         (house.houseId == 0 && engine::SquaredLength(fromDoor) < kSquaredDoorwayRadius);
}

}  // namespace

void Step_CollectGarbage::Furnish(HouseGeneractor& builder, SceneObject* container) {
  // The container's floor only fits the ground at the container's saved position.
  construction::MoveToSavedPosition(container, *builder.levelConfig);
  builder.CreateGarbage_New(container, NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).level_drop);
}

// Beginning

void Step_CollectGarbage::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  CarryingStep::Init(node, thePlayer);
  PhysicsManager::SetStepCollectGarbage();
  SceneObject* pieces = gardenLogic->currStepTs->NeedChild("garbageContainer");
  // Must be filled before Track, which takes the total from this list.
  WaitCollectedItems.assign(pieces->Children().begin(), pieces->Children().end());
  Track(pieces->Children());
  if (totalCrashTileFragmentCount == 0) Error("The floor has no garbage.");
  floor_ = gardenLogic->currStepTs->GetInChildren<DustyFloor>();
  suction_ = LoopingAudioPlayer::ForWork(NewConfig::data_GamePlayAudios().吸落叶);

  GoldManager::instance->Init();
  StartRoutine(CheckDropDownGarbage());
  SkillBuffDropHandle::PrepareSetSkillBuffToObj(stepJudgeInteractionUseObjList);
  Add<AIStepHandler_GirlFriend>()
      ->SetClearBagLocation(TriggerOf(gardenLogic->currGabageBarrelAreaTs), pieces)
      ->SetJudgeInteractionUseObj(stepJudgeInteractionUseObjList);
  dropItemContainerTs = pieces;
}

void Step_CollectGarbage::Track(std::span<SceneObject* const> pieces) {
  m_judgeInteractionUseObj = std::make_shared<JudgeInteractionUseObj>(pieces);
  stepJudgeInteractionUseObjList = {m_judgeInteractionUseObj};
  // Counted from WaitCollectedItems and not from the argument, so a caller has to bring that list
  // up to date first.
  totalCrashTileFragmentCount = static_cast<int>(WaitCollectedItems.size());
}

void Step_CollectGarbage::InitRole(Src_BaseRoleControl* role) {
  if (role->relationship == ERelationship::Dog) return;  // a dog would never bring its bags to the can
  auto* bags = role->Add<GarbageBagManager>();
  bags->garbageBagCapacity = ToInt(NewConfig::CommonValue("bag_trash"));
  bags->Init(construction::Required(Builder().levelConfig->template_GarbageBag, "template_GarbageBag"),
             gardenLogic->currGabageBarrelObjTs, role);
  // A role without an entry, such as a dog, can neither collect nor deliver; the methods below
  // look it up here and return.
  GarbageBagManagerDic[role] = bags;
  AddThrower(role);

  IKAnimatorController& driver = *role->playerMoveAndAnimatorController;
  driver.InitBaseTrigger("idle_base", "walk_base");
  driver.InitWorkTrigger("idle_base", "walk_work_polish");
  driver.InitWorkTime("移动_涂地", "");
  driver.HasTool = true;
  ShowVacuum(*role);
}

void Step_CollectGarbage::ShowVacuum(const Src_BaseRoleControl& role) {
  const RoleToolsData& tools = *role.roleToolsField;
  const Ref<SceneObject> tank =
      role.roleModel == ERoleModelType::ToolCart ? role.roleToolsLogic->Hopper() : tools.vacuumBagObj.Get();
  for (const Ref<SceneObject>& part :
       {tools.vacuumPortObj, tools.RecycleTrashChecker, tools.MoveOpenChecker, tank})
    part->SetActive(true);
}

void Step_CollectGarbage::UpgradeRoleAndToolCart() {
  ShowVacuum(*player);
  GarbageBagManager& bags = *player->Need<GarbageBagManager>();
  if (player->roleModel == ERoleModelType::ToolCart) {
    bags.InitGarbageBagToCart();
  } else {
    bags.InitGarbageBagToRole();
  }
}

Routine Step_CollectGarbage::CheckDropDownGarbage() {
  // A piece that falls out of the level could never be collected, and progress would stay short of
  // full. For the first ten seconds such pieces are struck off.
  for (float seconds = 0; seconds < kDropCheckSeconds; seconds += Time::FrameSeconds()) {
    co_await NextFrame();
    // Runs backwards by index because TakeFromFloor erases from this list; going forwards would
    // skip the piece after each one removed.
    for (size_t i = WaitCollectedItems.size(); i-- > 0;) {
      SceneObject* piece = WaitCollectedItems[i];
      if (!piece || piece->Position().y >= kOutOfTheWorld) continue;
      TakeFromFloor(piece);
      // Keeps the number of collected pieces right. With 100 in total and 60 waiting, 40 are
      // collected; after one is lost, 99 - 59 is still 40.
      --totalCrashTileFragmentCount;
      Log("几个？");
      Destroy(piece);
    }
  }
}

// At work

void Step_CollectGarbage::SelfUpdate() {
  const GarbageBagManager& bags = *player->Need<GarbageBagManager>();
  CarryingStep::SelfUpdate();
  RunVacuums();
  KeepJudgeComplete();
  // Measured in bags and not in pieces: the role's capacity divided by that of one bag is the
  // number of bags that fit.
  SetBasePlayerCurrentCapacityRatio(
      ShareOf(bags.GarbageBagCount(), ShareOf(RoleData::BaseAndSkinData->capacity, bags.garbageBagCapacity)));
}

void Step_CollectGarbage::RunVacuums() {
  for (const auto& [role, bags] : GarbageBagManagerDic) {
    if (!bags) continue;
    const bool isWorking = role->playerMoveAndAnimatorController->LooksAtWork();
    role->roleToolsField->vacuumParticleObj->SetActive(isWorking);
    if (role->IsLevelPlayer()) suction_->PlayAndVibrate(isWorking);
    // Doesn't depend on isWorking: the nozzle cleans wherever it passes, until the bags are full.
    if (floor_ && !bags->IsFull()) {
      // Follows the size of the checker: at a scale of 2 the lane has a radius of 1.5.
      floor_->Sweep(bags->cleaner_trans->Position(),
                    kLaneRadius * role->roleToolsField->RecycleTrashChecker->LocalScale().x);
    }
  }
}

// Puts pieces back into the judge, which keeps track of the garbage on the floor. A companion removes a piece
// from the judge on arrival, even if its bags are full and the piece stays on the floor.
void Step_CollectGarbage::KeepJudgeComplete() {
  // Comparing sizes is enough, since TakeFromFloor removes a piece from both sides and a
  // difference means that the judge alone has lost some.
  if (m_judgeInteractionUseObj->objDic().size() == WaitCollectedItems.size()) return;
  for (SceneObject* piece : WaitCollectedItems) m_judgeInteractionUseObj->AddObj(piece);
}

float Step_CollectGarbage::GetProgress() {
  // With 40 of 100 pieces collected and 30 of 100 goods thrown away, the parts are 0.2 and 0.15,
  // together 0.35.
  const int collected = totalCrashTileFragmentCount - static_cast<int>(WaitCollectedItems.size());
  progressPart1 = ShareOf(collected, totalCrashTileFragmentCount) * kHalf;
  progressPart2 = ShareOf(throwGarbageNum, LevelGoods()) * kHalf;
  return progressPart1 + progressPart2;
}

// The pieces

bool Step_CollectGarbage::IsWaiting(const SceneObject* piece) const {
  return std::ranges::count(WaitCollectedItems, piece, &Ref<SceneObject>::Get) > 0;
}

void Step_CollectGarbage::TakeFromFloor(SceneObject* piece) {
  // A piece left in one of these lists would still be offered, woken or counted after it is gone.
  std::erase(WaitCollectedItems, piece);
  std::erase(phyObjList, piece);
  m_judgeInteractionUseObj->RemoveObj(piece);
}

void Step_CollectGarbage::CollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) {
  const GarbageBagManager* bags = GarbageBagManagerDic.Get(role);
  // Full bags stop the normal way of collecting, before the work animation starts.
  // ForceCollectSceneObject has no such limit.
  if (!bags || bags->IsFull() || !IsWaiting(piece)) return;
  role->playerMoveAndAnimatorController->EnterWorkState();
  ForceCollectSceneObject(piece, role);
  if (role->IsLevelPlayer() && !role->IsPlannerOn()) TryGuideComplete(EGuideState::FirstWork);
}

void Step_CollectGarbage::ForceCollectSceneObject(SceneObject* piece, Src_BaseRoleControl* role) {
  GarbageBagManager* bags = GarbageBagManagerDic.Get(role);
  // The second test makes a repeated call harmless: a piece is bagged and counted once, even if
  // two workers touch it.
  if (!bags || !IsWaiting(piece)) return;
  // Has to come before the progress and the test for an empty floor below, which both read the
  // list.
  TakeFromFloor(piece);
  const float piecesPerBag = StepData(EnumGameStepType::吸垃圾).data().item_spacing;
  bags->AddToGarbageBag(piece, piecesPerBag, role->IsLevelPlayer());
  UpdateProgressBar();
  progressInRoom = 1 - ShareOf(WaitCollectedItems.size(), totalCrashTileFragmentCount);
  // RunVacuums leaves out places passed with full bags, so the remaining dust goes when the last
  // piece does.
  if (floor_ && WaitCollectedItems.empty()) floor_->SweepAll(piece->Position());
  ThrowLastPieces();
}

void Step_CollectGarbage::RemoveFragment(SceneObject* piece) { ForceCollectSceneObject(piece, player); }

void Step_CollectGarbage::RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject*) {
  GarbageBagManager* bags = GarbageBagManagerDic.Get(role);
  if (!bags) return;
  // Read before the bags are emptied further down; the payment and both counters use this number.
  const int count = bags->CollectedCrashTilesCount();
  if (count > 0 && isTrigger) PlayPaySound(role);
  countForProgress -= count;
  GoldManager::instance->EarnGoldByDrop(count);
  throwGarbageNum += count;
  // At the can the bags fly, and the time this takes sets the worker's pause below. Without a
  // trigger they are emptied at once.
  if (isTrigger) {
    pullGarbageTime = bags->PullGarbage();
  } else {
    bags->CleanGarbage();
  }
  UpdateProgressBar();
  // An empty delivery still updates the bar, but it neither completes the guide step nor makes the
  // worker wait.
  if (count == 0) return;

  if (role->IsLevelPlayer()) TryGuideComplete(EGuideState::FirstRecovery);
  const Ref<StaffAIBase> planner = role->AIController;
  if (isTrigger && planner) {  // the worker waits while the bags fly
    planner->StopMove();
    Delay(pullGarbageTime, [planner] {
      // Tested again because the planner may be gone when the delay ends.
      if (planner) planner->StartMove();
    });
  }
}

// Garbage in rooms

void Step_CollectGarbage::InitBrokenTileFragment(std::vector<SceneObject*> pieces) {
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    if (!house.garbageParentTrans) continue;
    for (SceneObject* piece : house.garbageParentTrans->Children()) {
      // Pieces outside the room or in the doorway are hidden and struck from both lists before
      // Track, so the total counts only those that remain.
      if (!IsOutOfPlace(*piece, house)) continue;
      piece->SetActive(false);
      std::erase(WaitCollectedItems, piece);
      std::erase(pieces, piece);
    }
  }
  Track(pieces);
  countForProgress = totalCrashTileFragmentCount;
  PlayManager::instance->gameUI->ShowMainBar();
  PlayManager::instance->gameUI->SetMainBarProgress(0);
}

void Step_CollectGarbage::SelfOnTriggerEnterRB(Collider* other, Src_BaseRoleControl*) {
  SceneObject* piece = other->Object();
  const bool isGarbage = piece->Layer() == TagLayer::layer_PHY_Player_Interact() ||
                         piece->Layer() == TagLayer::layer_PHY_Player_Interact_No();
  // A piece that is already awake is skipped, so it appears in phyObjList only once.
  if (GameConfig::instance->buildType == EBuildType::ArtBuild || !isGarbage ||
      std::ranges::count(phyObjList, piece, &Ref<SceneObject>::Get) > 0) {
    return;
  }
  // Limits how many bodies move at a time. New pieces are appended, so the front is the one that
  // was woken longest ago; with 200 awake, it is frozen to make room.
  if (phyObjList.size() >= kMaxWokenPieces) {
    SetDynamic(phyObjList.front(), false);
    phyObjList.erase(phyObjList.begin());
  }
  piece->GetOrAdd<CrashTileFragment>();
  SetDynamic(piece, true);
  phyObjList.push_back(piece);
}

Routine Step_CollectGarbage::UpdateWaitCollectedItem() {
  int checked = 0;
  // Goes through a copy, newest first, because the loop erases from phyObjList.
  for (const SceneObject* piece : std::vector(phyObjList.rbegin(), phyObjList.rend())) {
    if (piece && piece->Need<RigidBody>()->IsSleeping()) {
      // A piece that has come to rest becomes kinematic again and leaves the list, which makes
      // room for others to wake.
      SetDynamic(piece, false);
      std::erase_if(phyObjList, [piece](const SceneObject* other) { return other == piece; });
    }
    ++checked;
    if (checked % kRestChecksPerFrame == 0) co_await NextFrame();
  }
}

// The end

void Step_CollectGarbage::CleanItems() {
  WorkWave& wave = WorkWave::Over(*this);
  // The wave has to get the pieces before the list is cleared, as the list is what names them.
  for (SceneObject* piece : WaitCollectedItems) wave.Take(piece);
  WaitCollectedItems.clear();
  countForProgress = totalCrashTileFragmentCount;
}

// Cleans up what is left, so that everybody cheers on a clean floor even after an early finish.
void Step_CollectGarbage::GameSuccess() {
  for (const auto& [role, bags] : GarbageBagManagerDic) {
    if (!bags) continue;
    // Empties the bags directly and not through RecoverGoods, so this earns no gold and
    // throwGarbageNum stays as it is.
    bags->CleanGarbage();
    role->roleToolsField->vacuumParticleObj->SetActive(false);
  }
  suction_->PlayAndVibrate(false);
  CleanItems();
  // Does nothing if collecting the last piece has already started the sweep.
  if (floor_) floor_->SweepAll(player->Object()->Position());
  CarryingStep::GameSuccess();
}
