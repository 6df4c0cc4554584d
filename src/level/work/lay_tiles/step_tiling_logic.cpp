/*
 * Runs the laying of a floor, from the box of tiles to the last slot. Init hides the tiles in the
 * slots and stocks the box with one tile for each. Entering the box's trigger starts a loading
 * routine on the worker's HandObjManager, and SelfFixedUpdate lets the workers put tiles down and
 * counts the filled slots. The list of slots and the count of laid ones yield the open number and
 * the progress. A tool method has to set up the box before Init reads paperBoxManager and before
 * InitRole passes it to a worker.
 */
#include "level/work/lay_tiles/step_tiling_logic.h"

#include "characters/staff_ai_base.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/collider.h"
#include "framework/tag_layer.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/level_config_data.h"
#include "level/plot/pieces.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_tile_new.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_drop_handle.h"
#include "level/stage/work_wave.h"
#include "level/views/view_game_ui.h"
#include "level/work/door_stations.h"
#include "level/work/lay_tiles/hand_obj_manager.h"
#include "level/work/lay_tiles/paper_box_manager.h"
#include "state/global_data.h"
#include "state/instance_manager.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;

namespace {

constexpr char kBox[] = "Assets/Game/ArtAsset/室外道具/室外道具_地板纸箱.prefab";
constexpr char kBoxArea[] = "Assets/Game/ArtAsset/触发区域/地板触发区域.prefab";
// The trigger handlers know the box's area by this object name alone, so both ways of setting up
// the box have to give it.
constexpr char kSupplyTrigger[] = "GetTileTrigger";
constexpr float kBoxBesideArea = 0.2f;
constexpr int kTilesPerPayment = 5;

}  // namespace

// Preparing the garden's container

void Step_TilingLogic::Furnish(HouseGeneractor&, SceneObject* container) {
  construction::DissolveGrids(container->Child(0));
}

// Works without a running step, so it touches only the container: the tiles get a collider, while
// the hint and the marks go.
void Step_TilingLogic::ShowDone(SceneObject* container) {
  container->SetActive(true);
  construction::Show(container->FindContaining("地板提示"), false);
  const SceneObject* tiles = container->Child(0);
  for (int i = 0; tiles && i < tiles->ChildCount(); ++i) {
    SceneObject* tile = tiles->Child(i);
    tile->GetOrAdd<engine::BoxCollider>();
    construction::Show(tile->Child(0), false);  // the mark of a free slot
  }
}

// Beginning

void Step_TilingLogic::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  BaseStepClass::Init(node, thePlayer);
  const float autoNum = NewConfig::CommonValue("auto_num");
  // The table may hold a share or a percentage: 0.8 stays 0.8, and 80 becomes 0.8. A value of 1
  // means the whole floor, not one percent.
  autoCompleteProgress = autoNum <= 1 ? autoNum : autoNum / 100;
  _StreamingLightEffectObj = gardenLogic->currStepTs->FindContaining("地板提示");
  HideSlots();
  // HideSlots has filled m_tileList by now and nothing is laid yet, so NeedTiledCount equals the
  // number of slots. Before that call it would be 0.
  paperBoxManager->totalCount = paperBoxManager->remainingCount = NeedTiledCount();
  SetStepGoodsRemainCount(NeedTiledCount());
  GoldManager::instance->Init()->SetStepAmount(NeedTiledCount());
  SkillBuffDropHandle::PrepareSetSkillBuffToObj(stepJudgeInteractionUseObjList);
  InitCompanions();
}

// Here the box already stands in the garden, so its trigger only has to be found and given the
// name that the handlers look for.
void Step_TilingLogic::InitYewcroftTools() {
  tileToolObj = gardenLogic->currPaperBoxAreaTs;
  addToolsTriggerObj = tileToolObj->NeedChild(garden::kAreaTrigger);
  addToolsTriggerObj->name = kSupplyTrigger;
  InitPaperInnerTile();
}

// Here the box and its area are created from prefabs and placed at the node's door. The area's
// first child serves as the trigger.
void Step_TilingLogic::InitConfTools() {
  const DoorStation station = PlaceBesideDoor(*levelNode, kBox, kBoxArea, kSupplyTrigger, kBoxBesideArea);
  tileToolObj = station.prop;
  addToolsTriggerObj = station.area->NeedChild(0);
  InitPaperInnerTile();
}

void Step_TilingLogic::InitPaperInnerTile() {
  // The box may hold long planks besides the square tiles. The planks are optional and get hidden,
  // while the square pile is required.
  if (SceneObject* planks = tileToolObj->FindInChildren("长地板")) planks->SetActive(false);
  tileTool_PaperBox = tileToolObj->NeedInChildren("方地板");
  std::vector<Ref<SceneObject>> pile;
  // PaperBoxManager expects the lowest piece first, so the search has to return the pieces in that
  // order.
  for (const MeshRenderer* piece : tileTool_PaperBox->GetAllInChildren<MeshRenderer>(true))
    pile.push_back(piece->Object());
  paperBoxManager = tileTool_PaperBox->Add<PaperBoxManager>();
  paperBoxManager->Init(std::move(pile));
  MakeHandTile();
}

void Step_TilingLogic::MakeHandTile() {
  tile_hand_template = InstanceManager::CreateObj(GlobalData::GetTemplatePath(GlobalData::tile_hand),
                                                  LayerManager::Instance()->StepTempLayer);
  tile_hand_template->SetActive(false);
  MeshRenderer& look = *tile_hand_template->Need<MeshRenderer>();
  // Measured before SetMesh, so this is the height of the template's own mesh, not of the mesh
  // borrowed from the box.
  tile_hand_height = look.WorldBounds().Size().y;
  look.SetMesh(tileToolObj->NeedInChildren("地板_正方")->Need<MeshRenderer>()->GetMesh());
}

// Fills m_tileList, on which NeedTiledCount and GetProgress build, and makes a single judge for
// the whole floor.
void Step_TilingLogic::HideSlots() {
  const SceneObject& floor = *gardenLogic->currStepTs->NeedChild(0);
  for (SceneObject* slot : floor.Children()) {
    slot->tag = TagLayer::tag_Tile;
    m_tileList.emplace_back(slot->GetOrAdd<Src_TileNew>())->HideTileRender();
  }
  if (m_tileList.empty()) Error("The floor has no slots for tiles.");
  stepJudgeInteractionUseObjList = {std::make_shared<JudgeInteractionUseObj>(floor.Children())};
}

// Passes the pile and the hand tile on to the worker's carrier, so InitPaperInnerTile has to have
// run by then. SelfUpdate and CleanItems reach the carriers through the entry made in
// HandTileListDic.
void Step_TilingLogic::InitRole(Src_BaseRoleControl* role) {
  auto* hands = role->Add<HandObjManager>();
  hands->Init(role, tileTool_PaperBox, this);
  hands->paperBoxManager = paperBoxManager;
  hands->handed_object_template = tile_hand_template;
  hands->handedObjectHeight = tile_hand_height;
  HandTileListDic[role] = hands;

  role->playerMoveAndAnimatorController->InitCarrying();
}

// Needs the box's trigger and the judge list, which is why it comes at the end of Init.
void Step_TilingLogic::InitCompanions() {
  const auto sendToBox = [this](AIStepHandler* handler) {
    return handler->SetHandLocation(addToolsTriggerObj)
        ->SetJudgeInteractionUseObj(stepJudgeInteractionUseObjList);
  };
  sendToBox(Add<AIStepHandler_GirlFriend>());
  sendToBox(Add<AIStepHandler_Dog>()->SetDogCheckTilingFurniture())->SetFollowTarget(player->Object());
}

void Step_TilingLogic::GetHandTileAndPaperBoxShapeAndMaterial() {
  const auto& houses = *LevelConfigData::levelDataArray;
  if (houses.empty()) return;
  tile_hand_material = houses.front().houseConfig->newTileMaterial;
  // One house that differs from the first is enough: materials A, A, B give the plain one, while
  // A, A, A keep A. Without houses the field stays as it was.
  for (const LevelHouseData& house : houses) {
    if (house.houseConfig->newTileMaterial == houses.front().houseConfig->newTileMaterial) continue;
    tile_hand_material = GlobalData::GetMaterial(GlobalData::tile_hand_mat);
  }
}

// Skills, ranks and the cart

void Step_TilingLogic::UpgradeCapacity() {
  if (auto* hands = player->Get<HandObjManager>()) hands->GetTileFromOther();
}

// Copies the radius from the player's present tools, so it has to run again when the tools change.
// Unlike UpgradeCapacity, it requires a HandObjManager.
void Step_TilingLogic::UpgradeTools() {
  player->Need<HandObjManager>()->tilingRadius = player->roleToolsLogic->initConfTriggerRadius;
}

void Step_TilingLogic::UpgradeRoleAndToolCart() {
  UpgradeTools();
  HandObjManager& hands = *player->Need<HandObjManager>();
  // The type of the tools tells whether the player is on the cart: on foot the cast gives null,
  // and the tiles go to the hands instead.
  const auto* cart = dynamic_cast<CartToolsLogic*>(player->roleToolsLogic.Get());
  if (!cart) return hands.InitTilesToRole();
  cart->tillingObj->SetActive(true);
  hands.InitTilesToCart();
}

// At the box: one load for each visit

void Step_TilingLogic::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  // The entry stays until the worker leaves, even if the loading has ended before, so a second
  // load takes a new visit.
  if (other->Object()->name != kSupplyTrigger || m_curRoleDic.Contains(role)) return;
  HandObjManager& hands = *role->Need<HandObjManager>();
  m_curRoleDic[role] = hands.StartRoutine(hands.GetHandedObject());  // ends if the worker is destroyed
  if (!role->IsLevelPlayer()) return;
  ++guideCount;
  // The first visit leaves this guide open. Once it is completed, ArrowUpdate no longer sends the
  // player to the box.
  if (guideCount > 1) TryGuideComplete(EGuideState::FirstRecovery);
  hands.RefreshRoleHeadInfo();
}

void Step_TilingLogic::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (other->Object()->name != kSupplyTrigger) return;
  // Breaks off a load that is still under way. Removing the entry then lets the next visit start a
  // new one.
  m_curRoleDic.Get(role).Stop();
  m_curRoleDic.Remove(role);
  if (role->AIController) role->AIController->StartMove();
}

// At work

void Step_TilingLogic::SelfFixedUpdate() {
  for (const Ref<Src_PlayerControl>& role : player->listPlayerAndEmployee) {
    auto* hands = role->Get<HandObjManager>();
    // Tested anew for each worker, because the one before may just have filled the last slot. A
    // call counts at most one tile per worker.
    if (isSuccess || NeedTiledCount() == 0 || !hands) return;
    if (role->IsFrozen()) continue;
    if (const SceneObject* slot = hands->PutHandedObjectToFloor()) CountLaid(slot, *role);
  }
}

void Step_TilingLogic::CountLaid(const SceneObject* slot, const Src_BaseRoleControl& role) {
  // Raised first: the payment below gets the new total, and GetProgress and NeedTiledCount read
  // this field.
  ++m_currentTiledCount;
  GoldManager::instance->EarnGoldByPut(m_currentTiledCount, kTilesPerPayment);
  // A filled slot must leave the judge, or SlotToPointAt could go on pointing the player at it.
  stepJudgeInteractionUseObjList.front()->RemoveObj(slot);
  UpdateProgressBar();
  // Sets the bar at once, without the animation.
  PlayManager::instance->gameUI->SetMainBarProgress(progress);
  // Only a tile that the player lays without the planner resets the hint. A helper's tile leaves
  // the player's waiting time running.
  if (!role.IsLevelPlayer() || role.IsPlannerOn()) return;
  guideInterval = 0;
  targetGuideObj = nullptr;
  TryGuideComplete(EGuideState::FirstWork);
}

float Step_TilingLogic::GetProgress() { return ShareOf(m_currentTiledCount, m_tileList.size()); }

void Step_TilingLogic::SelfUpdate() {
  BaseStepClass::SelfUpdate();
  for (const auto& [role, hands] : HandTileListDic) {
    if (!hands) continue;
    // With the box and the hands both empty, this worker has nothing left to lay. The condition
    // holds again in later frames, hence GetOrAdd instead of Add.
    if (paperBoxManager->remainingCount == 0 && hands->HeldCount() == 0)
      role->Object()->GetOrAdd<AIOutCom_WorkForceEnd>();
    if (auto* told = role->Get<AIOutCom_Hand>()) told->SetHandObjCount(hands->HeldCount());
  }
}

void Step_TilingLogic::ArrowUpdate() {
  if (!player->metRoomMaster || player->IsPlannerOn() || NeedTiledCount() == 0) return;
  const bool carries = player->Need<HandObjManager>()->HeldCount() > 0;
  if (_StreamingLightEffectObj) _StreamingLightEffectObj->SetActive(carries);
  const bool isSentToBox =
      paperBoxManager->remainingCount > 0 && !guideStateDic.Get(EGuideState::FirstRecovery);
  // kZero means that there is nothing to point at. With tiles in hand the arrow may show a slot.
  // With empty hands it shows the box, until the box is empty or its guide completed.
  _v = carries ? SlotToPointAt() : isSentToBox ? addToolsTriggerObj->Position() : kZero;
  if (_v == kZero) {
    player->ArrowHide();
  } else {
    player->ArrowUse(_v, /*showTargetArrow=*/true);
  }
}

// Returns zero until the floor is nearly complete and the player hasn't laid a tile for a while.
Vec3 Step_TilingLogic::SlotToPointAt() {
  if (progress < autoGuideProgress) return kZero;
  guideInterval += Time::FrameSeconds();
  const JudgeInteractionUseObj& free = *stepJudgeInteractionUseObjList.front();
  // A target is kept until its slot is filled, while the timer runs on. With a guideIntervalTime
  // of 5, a target that a helper fills after 6 seconds is replaced at once, one filled after 2
  // seconds only 3 seconds later.
  if (!free.IsHaveObj(targetGuideObj)) {
    if (guideInterval < guideIntervalTime) return kZero;
    guideInterval = 0;
    targetGuideObj = free.GetNearestObj(player->Object()->Position());
  }
  return targetGuideObj ? targetGuideObj->Position() : kZero;
}

// The end

void Step_TilingLogic::ShowTileRender() {
  for (const Ref<Src_TileNew>& slot : m_tileList) {
    // Slots that are already shown lose their collider too, whereas GameSuccess touches only the
    // open ones and leaves the colliders alone.
    DestroyNow(slot->Get<Collider>());
    slot->ShowTileRender();
  }
}

void Step_TilingLogic::CleanItems() {
  ShowTileRender();
  for (const auto& [role, carrier] : HandTileListDic) {
    if (!carrier) continue;
    // Tiles in the hands aren't part of the floor, so they have to be destroyed separately, before
    // Clear, while HandedObject still lists them.
    for (SceneObject* tile : role->Need<HandObjManager>()->HandedObject) Destroy(tile);
    carrier->Clear();
  }
  HandTileListDic.clear();
}

// Completes the floor first, so that everybody cheers on a finished one even after an early finish.
void Step_TilingLogic::GameSuccess() {
  for (const Ref<Src_TileNew>& slot : m_tileList) {
    // Fills only what an early finish left open, and leaves the count as it is: with 114 of 120
    // tiles laid, m_currentTiledCount remains 114 here.
    if (slot->isShow) continue;
    slot->ShowTileRender();
    WorkWave::Over(*this).Bring(slot->Object());
  }
  paperBoxManager->HidePaperBoxChild();
  // The player may still have tiles in hand, and that is when ArrowUpdate lights the hint.
  if (_StreamingLightEffectObj) _StreamingLightEffectObj->SetActive(false);
  BaseStepClass::GameSuccess();
}
