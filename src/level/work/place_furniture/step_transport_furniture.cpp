/*
 * Runs the job of carrying boxed furniture from a stack to marked slots, in a garden or in the
 * rooms of a house. Setup counts the slots under innerFurnitureRootTrans, stacks one box for each,
 * and gives each room a judge that tracks its open slots. From then on trigger events drive the
 * work: the pick-up area starts a routine that moves boxes from the stack to a worker's
 * BoxCarrier, and a slot's hint takes the top box, which unpacks into a piece when it lands.
 * Progress counts landed boxes, not claimed slots. In a garden it feeds the usual progress bar; in
 * rooms the last landing starts the DiamondStage, which then handles the trigger entries and the
 * arrow.
 */
#include "level/work/place_furniture/step_transport_furniture.h"

#include "characters/staff_ai_base.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/scenery.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/particles/effect_player.h"
#include "engine/physics/collider.h"
#include "engine/routines/tween.h"
#include "framework/tessel/res.h"
#include "framework/tessel/src_on_obj_collider_event.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/level_config_data.h"
#include "level/plot/pieces.h"
#include "level/plot/src_environment.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_obj.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/cart_tools_logic.h"
#include "level/roles/ik_animator_controller.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_drop_handle.h"
#include "level/skills/skill_buff_manager.h"
#include "level/stage/work_wave.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "level/work/door_stations.h"
#include "level/work/grass/open_params.h"
#include "level/work/place_furniture/box_carrier.h"
#include "level/work/place_furniture/diamond_stage.h"
#include "state/feed_back_manager.h"
#include "state/role_data.h"
#include "state/tables/new_config.h"

using engine::MeshRenderer;
using engine::Renderer;
using engine::Tween;

namespace {

constexpr char kBox[] = "Assets/Game/ArtAsset/通用资源/通用包装盒.prefab";
constexpr char kPallet[] = "Assets/Game/ArtAsset/室外道具/室外道具_纸箱.prefab";
constexpr char kPickUpArea[] = "Assets/Game/ArtAsset/触发区域/盒子触发区域.prefab";

// The children of a slot.
constexpr char kHint[] = "家具位置提示";
constexpr char kFurniture[] = "家具";
constexpr char kReceiver[] = "放家具触发器接收器";
// Hints with this tag claim their slot when a role enters them, see SelfOnTriggerEnter. Workers
// also reach the same hints through their own place trigger and TiggerArea.
constexpr char kHintTag[] = "InRoomPositionTip";

constexpr char kPlaceTrigger[] = "放家具触发器";  // a child of each worker
constexpr float kPalletBesideArea = 0.2f;
// Lifts the first layer off the pallet and separates each layer from the one below.
constexpr float kLayerGap = 0.01f;
constexpr float kMaxSkew = 4;  // degrees; nobody stacks boxes quite straight
// The pause between two batches of boxes in GetFurBox, which also sets how big a batch must be.
constexpr float kTickSeconds = 0.1f;
// Boxes can reach the hands in quick succession, so a fetch sound is skipped if `t` was reset less
// than this many seconds ago.
constexpr float audioMinTime = 0.04f;
constexpr float kJumpHeight = 2;
constexpr float kJumpSeconds = 0.5f;
constexpr float kBesidePiece = 0.2f;  // how far a worker hops from a new piece; other pieces may be near
constexpr float kHopHeight = 0.3f;
constexpr float kHopSeconds = 0.25f;
constexpr float kSettleSeconds = 0.4f;  // by then a new piece has stopped bouncing
constexpr float kRoomBarSeconds = 1;

// Sends a worker with an AI controller on its way again. A role without one, or no role at all, is
// ignored, so callers needn't check.
void MoveOn(const Src_BaseRoleControl* role) {
  if (role && role->AIController) role->AIController->StartMove();
}

// Switches only the renderers. The piece's object is made active in both cases, so its collider
// already works while the piece is invisible and its box is still in the air.
void ShowPiece(const SceneObject* hint, bool visible) {
  SceneObject* piece = hint->Parent()->NeedChild(kFurniture);
  piece->SetActive(true);
  for (MeshRenderer* part : piece->GetAllInChildren<MeshRenderer>()) part->SetEnabled(visible);
}

// A worker who stands where a piece will appear hops to its nearest side. So does a worker just beside it,
// whose next step could lead onto the piece.
void MakeWay(SceneObject* worker, const SceneObject* piece) {
  // A piece without a box collider, such as a rug, can be stood on, so nobody has to move.
  const auto* box = piece->Get<engine::BoxCollider>();
  if (!box) return;
  // Works in the piece's own axes, so a rotated piece needs no special care. Height is ignored.
  // Example: a 2 x 1 piece has a reach of 1.2 and 0.7. A worker at x 0.9, z 0.1 is 0.3 deep along
  // x and 0.6 along z, so the shorter way out is along x, to 1.2. The sign of the old coordinate
  // keeps the worker on the same side.
  Vec3 place = piece->ToLocal(worker->Position()) - box->Centre();
  const Vec3 reach = box->Size() / 2.f + kBesidePiece;
  const Vec3 depth = reach - glm::abs(place);
  if (std::min(depth.x, depth.z) <= 0) return;
  const int axis = depth.x < depth.z ? 0 : 2;
  place[axis] = std::copysign(reach[axis], place[axis]);
  Tween::Jump(worker, piece->ToWorld(place + box->Centre()), kHopHeight, kHopSeconds);
}

}  // namespace

// Preparing the garden's container

void Step_TransportFurniture::ShowDone(SceneObject* container) {
  // Puts a container straight into its furnished state, without boxes, judges or progress. Each
  // child is treated both as a possible piece of its own and as a group of slots, because the
  // container may hold either.
  container->SetActive(true);
  construction::Show(container->FindChild("其他"), false);
  for (SceneObject* group : container->Children()) {
    if (group->Get<engine::Renderer>()) {  // a piece without a slot; nobody may walk through it
      // GetOrAdd keeps a collider or obstacle that the piece already has, so a repeated call adds
      // no second one.
      group->GetOrAdd<engine::BoxCollider>();
      group->GetOrAdd<engine::NavObstacle>();
    }
    for (const SceneObject* slot : group->Children()) {
      construction::Show(slot->FindChild(kHint), false);
      construction::Show(slot->FindChild(kFurniture), true);
    }
  }
}

// Beginning

void Step_TransportFurniture::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  // The order matters. InitYewcroftTools reads _op, so it is set before the base Init. JudgeSlots
  // needs the slot roots and SetStepAmount needs totalCount, which the tool setup provides. The
  // skill buffs and the companions come after JudgeSlots because they are handed the judges it
  // creates.
  _op = OpenParams_CutGrass::Cached();
  BaseStepClass::Init(node, thePlayer);
  furToHandTotalTime = NewConfig::CommonValue("tile_hand_time");
  getFurToHandTime = NewConfig::CommonValue("flooring_get_time");
  JudgeSlots();
  GoldManager::instance->Init()->SetStepAmount(totalCount);
  SkillBuffDropHandle::PrepareSetSkillBuffToObj(stepJudgeInteractionUseObjList);
  InitCompanions();
}

// The garden variant: the current step's object is the only slot root, and the boxes stand in the
// garden's own furniture area. When there is a levelNode, that area is only hidden, and
// InitConfTools builds the pick-up place.
void Step_TransportFurniture::InitYewcroftTools() {
  SceneObject* area = gardenLogic->currPeripheralTriggerAreaTs->NeedChild("家具区域");
  if (levelNode) return area->SetActive(false);  // rooms have their pallet beside the door
  addToolsTriggerObj = area->NeedChild(garden::kAreaTrigger);
  innerFurnitureRootTrans = {gardenLogic->currStepTs};
  MainGameScene::instance->houseGeneractor->SetBoxColliderAndNavObsNew(gardenLogic->currStepTs,
                                                                       _op->furnitureColliderSizeMultiply);
  InitOutFurniture(area->NeedChild("纸箱"));
}

// The room variant. One pallet beside the door serves the rooms of the whole house, so the slots
// of all of them go into one list and one total.
void Step_TransportFurniture::InitConfTools() {
  const DoorStation pallet =
      PlaceBesideDoor(*levelNode, kPallet, kPickUpArea, "家具盒获取位置", kPalletBesideArea);
  addToolsTriggerObj = pallet.area->NeedChild(0);

  innerFurnitureRootTrans.clear();
  for (const LevelHouseData& house : *LevelConfigData::levelDataArray) {
    // Rooms without new furniture have no parent object and must stay out of the list, since its
    // entries are used without a null check later.
    if (house.newFurnitureParentTrans) innerFurnitureRootTrans.push_back(house.newFurnitureParentTrans);
  }
  InitOutFurniture(pallet.prop->NeedChild(0));
}

// Stacks the boxes on the area that `addToolsObj` covers, and hides `addToolsObj`.
void Step_TransportFurniture::InitOutFurniture(SceneObject* addToolsObj) {
  if (!outerFurnitureRootTrans)
    outerFurnitureRootTrans =
        SceneObject::Create("屋外包装盒根节点", LayerManager::Instance()->StepTempLayer);
  const std::shared_ptr<Template> pattern = Res::Need<Template>(kBox);
  const Vec3 box = pattern->Root()->NeedInChildren<MeshRenderer>()->WorldBounds().Size();
  const Vec3 pallet = addToolsObj->NeedInChildren<MeshRenderer>()->WorldBounds().Size();
  // Rounded up, so the outer boxes may stick out over the pallet's edge. At least one row and one
  // column are kept, because the cell calculation below divides by both.
  const int rows = std::max(CeilToInt(pallet.z / box.z), 1);
  const int columns = std::max(CeilToInt(pallet.x / box.x), 1);
  // The centre of the first box: from the pallet's middle, half a pallet back to the corner, then
  // half a box inwards.
  const Vec3 initBoxPos = addToolsObj->Position() + kUp * kLayerGap + Flat(box - pallet) / 2.f;

  totalCount = 0;
  for (const Ref<SceneObject> slots : innerFurnitureRootTrans) totalCount += slots->ChildCount();
  if (totalCount == 0) Error("There is no place for furniture.");
  for (int i = 0; i < totalCount; ++i) {
    // Fills a row along x, then the rows along z, then the next layer. With 3 columns and 2 rows,
    // box 7 gets column 1, layer 1, row 0. Since later boxes are never below earlier ones, taking
    // the last child always takes from the top layer.
    const Vec3 cell(i % columns, i / (columns * rows), i / columns % rows);
    Copy(pattern, outerFurnitureRootTrans, initBoxPos + cell * (box + kUp * kLayerGap),
         Euler(0, 180 + Random::Range(-kMaxSkew, kMaxSkew), 0));
  }
  PlayManager::instance->environment->AddToTransparentList(
      outerFurnitureRootTrans->GetAllInChildren<Renderer>());
  addToolsObj->SetActive(false);
  RefreshBoxCount();
}

// Opens all slots: the hint is visible and the piece inactive, so its collider blocks nobody yet.
// Each root gets its own judge, in the order of innerFurnitureRootTrans, and ArrowUpdate goes
// through the rooms in that order.
void Step_TransportFurniture::JudgeSlots() {
  for (const Ref<SceneObject> slots : innerFurnitureRootTrans) {
    const auto judge = std::make_shared<JudgeInteractionUseObj>();
    for (const SceneObject* slot : slots->Children()) {
      SceneObject* hint = slot->NeedChild(kHint);
      hint->SetActive(true);
      slot->NeedChild(kFurniture)->SetActive(false);
      judge->AddObj(hint);
    }
    stepJudgeInteractionUseObjList.push_back(judge);
  }
}

// Must run for everyone in listPlayerAndEmployee before SelfUpdate does, because HandsOf requires
// a BoxCarrier on each of them.
void Step_TransportFurniture::InitRole(Src_BaseRoleControl* role) {
  auto* hands = role->Add<BoxCarrier>();
  hands->Init(role);
  HandTileListDic[role] = hands;

  auto* diamonds = role->Add<BackCarrierManager_Diamond>();
  diamonds->Init(role, nullptr);
  diamonds->singleLayerCapacity = 1;
  BackCarrierManagerDic[role] = diamonds;

  role->playerMoveAndAnimatorController->InitCarrying();

  SceneObject* trigger = role->Object()->NeedInChildren(kPlaceTrigger);
  trigger->SetActive(true);
  // SetObj passes the role's object to TiggerArea as `selfObj`. The trigger itself is only a
  // child, and TiggerArea needs the role.
  trigger->Add<SrcOnObj_ColliderEvent>()->SetObj(role->Object())->triggerEnterHandlers +=
      {this, &Step_TransportFurniture::TiggerArea};
}

// Both companions fetch at the same area and share the judges with the player, so a slot claimed
// by one is gone for the others. The dog also follows the player.
void Step_TransportFurniture::InitCompanions() {
  const auto fetchBoxes = [this](AIStepHandler* handler) {
    return handler->SetHandLocation(addToolsTriggerObj)
        ->SetJudgeInteractionUseObj(stepJudgeInteractionUseObjList);
  };
  fetchBoxes(Add<AIStepHandler_GirlFriend>());
  fetchBoxes(Add<AIStepHandler_Dog>()->SetDogCheckTilingFurniture())->SetFollowTarget(player->Object());
}

// At work

BoxCarrier& Step_TransportFurniture::HandsOf(Src_BaseRoleControl* role) const {
  return *role->Need<BoxCarrier>();
}

// Advances the sound timer and updates the workers each frame, also during the diamond stage. Only
// the base update is replaced there, by the stage's own arrow.
void Step_TransportFurniture::SelfUpdate() {
  t += Time::FrameSeconds();
  if (isDiamondStage()) {
    diamondStage->ArrowUpdate();
  } else {
    BaseStepClass::SelfUpdate();
  }
  for (const Ref<Src_PlayerControl> role : player->listPlayerAndEmployee) {
    if (role->roleToolsField->handParentTrans->ChildCount() > 0)
      role->playerMoveAndAnimatorController->EnterWorkState();
    const int held = HandsOf(role).HeldCount();
    // Decided for each worker alone: with the stack empty, one who still carries boxes goes on,
    // while one with empty hands is finished. GetOrAdd makes the repeated check harmless.
    if (BoxesInStack() == 0 && held == 0) role->Object()->GetOrAdd<AIOutCom_WorkForceEnd>();
    if (auto* hand = role->Get<AIOutCom_Hand>()) hand->SetHandObjCount(held);
  }
}

float Step_TransportFurniture::GetProgress() { return ShareOf(m_currentFurnitureCount, totalCount); }

// Rooms end with the diamond stage, so their bar never offers the finish button.
void Step_TransportFurniture::UpdateRoomProgress() {
  // `progress` takes its new value at once and only the bar glides there, so Unpack can compare it
  // with 1 right after this call. Props and the saved state get percent: 5 of 20 pieces give 25.
  progress = GetProgress();
  const Ref<View_GameUI> hud = PlayManager::instance->gameUI;
  Tween::Float(
      &*hud, [hud] { return hud->MainBarProgress(); }, [hud](float value) { hud->SetMainBarProgress(value); },
      progress, kRoomBarSeconds);
  PropBuffManager::Instance()->CreateProp(progress * 100);
  WriteTempGameData::TempGameData().StepCompletePercent = progress * 100;
}

// Points the player to the boxes or to a slot, in the first room that still has an open one. A
// `break` leads to hiding the arrow, while a `return` leaves it as it is. With empty hands it
// points to the stack until fetching is learned; with boxes it points to a slot until placing is
// learned, and again from autoGuideProgress on.
void Step_TransportFurniture::ArrowUpdate() {
  if (!player->metRoomMaster || player->IsPlannerOn() || isSuccess) return;
  for (const auto& judge : stepJudgeInteractionUseObjList) {
    if (!judge->IsHaveUnInteractedObj()) continue;
    if (HandsOf(player).HeldCount() == 0) {
      if (guideStateDic.Get(EGuideState::FirstRecovery) || BoxesInStack() == 0) break;
      return player->ArrowUse(addToolsTriggerObj, nullptr, /*showTargetArrow=*/true);
    }
    const bool knowsHow = guideStateDic.Get(EGuideState::FirstWork);
    if (progress < autoGuideProgress && knowsHow) break;

    // Keeps counting while a target is shown. If another worker fills that slot, a new target is
    // chosen as soon as guideIntervalTime has passed since the last choice. A player who hasn't
    // learned placing gets one without waiting.
    guideInterval += Time::FrameSeconds();
    if (targetGuideObj && !judge->IsInteracted(targetGuideObj))
      return player->ArrowUse(targetGuideObj, nullptr, /*showTargetArrow=*/false);
    if (guideInterval >= guideIntervalTime || !knowsHow) {
      targetGuideObj = judge->GetNearestObj(player->Object()->Position());
      guideInterval = 0;
      return;
    }
  }
  player->ArrowHide();
}

void Step_TransportFurniture::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  SceneObject* entered = other->Object();
  if (isDiamondStage()) {
    diamondStage->SelfOnTriggerEnter(entered, role);
  } else if (entered == addToolsTriggerObj) {
    // The pallet stands beside the door, so in a house the area counts only for a role that is
    // outside the rooms.
    if (!levelNode || !IsRoleInRoom(role)) EnterPickUpArea(role);
  } else if (entered->tag == kHintTag) {
    ClaimSlot(entered, role);
  }
}

void Step_TransportFurniture::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (other->Object() != addToolsTriggerObj) return;
  // A routine stopped halfway doesn't reach its own MoveOn, so the worker is sent on here.
  m_curRoleDic.Get(role).Stop();
  m_curRoleDic.Remove(role);
  MoveOn(role);
}

// Fetching

void Step_TransportFurniture::EnterPickUpArea(Src_BaseRoleControl* role) {
  // The entry stays until the role leaves the area, even if the routine has ended, so one visit
  // starts one fetch.
  if (m_curRoleDic.Contains(role)) return;
  const RoutineHandle fetching = StartRoutine(GetFurBox(role));
  m_curRoleDic[role] = fetching;
  if (role != player) return;
  ++guideCount;
  // The first visit alone doesn't complete the guide; the player has to come a second time.
  if (guideCount > 1) TryGuideComplete(EGuideState::FirstRecovery);
  RefreshRoleHeadInfo();
}

Routine Step_TransportFurniture::GetFurBox(Ref<Src_BaseRoleControl> role) {
  if (BoxesInStack() == 0) co_return;
  const float load = std::min(role->capacity, static_cast<float>(totalCount));
  // Spreads a full load over about furToHandTotalTime. With 1 second there are 10 ticks, so a load
  // of 25 needs 3 boxes a tick, and a load of 4 still gets 1. totalCount caps the load, so a huge
  // capacity doesn't make the batches larger than the job needs.
  const int furPerTime = std::max(CeilToInt(load / (furToHandTotalTime / kTickSeconds)), 1);
  // Checked before each box, not just each batch, because other workers take from the same stack
  // and the work can end during a pause.
  const auto takesMore = [&] { return !isSuccess && !HandsOf(role).IsFull() && BoxesInStack() > 0; };
  while (takesMore()) {
    for (int i = 0; i < furPerTime && takesMore(); ++i) GetOneBox(role);
    co_await Seconds(kTickSeconds);
    if (role == player && !isSuccess) RefreshRoleHeadInfo();
    co_await NextFrame();
  }
  MoveOn(role);
}

// The caller must know that the stack isn't empty, or the index would be -1. The box also leaves
// the transparent list, which InitOutFurniture put it on.
SceneObject* Step_TransportFurniture::TakeFromStack() {
  SceneObject* box = outerFurnitureRootTrans->NeedChild(BoxesInStack() - 1);
  PlayManager::instance->environment->RemoveFromTransparetList(box->GetAllInChildren<Renderer>());
  return box;
}

void Step_TransportFurniture::GetOneBox(Src_BaseRoleControl* role) {
  // The callback holds a Ref and tests it, because the step may be gone by the time it runs.
  HandsOf(role).Fetch(TakeFromStack(), getFurToHandTime, [step = Ref(this), isPlayer = role == player] {
    if (!step || !isPlayer || step->t < audioMinTime) return;
    step->t = 0;
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().搬家具);
  });
  RefreshBoxCount();
}

void Step_TransportFurniture::RefreshBoxCount() { SetStepGoodsRemainCount(BoxesInStack()); }

// Shows the "full" sign if the player's hands are full, or if they hold all the boxes that are still needed.
void Step_TransportFurniture::RefreshRoleHeadInfo() {
  if (isDiamondStage()) return;
  BoxCarrier& hands = HandsOf(player);
  // The first condition matters once no slot is left: empty hands would otherwise satisfy 0 >= 0
  // and show the sign.
  if (hands.HeldCount() > 0 && hands.HeldCount() >= StillToPlace()) {
    PlayManager::instance->gameUI->ShowRoleHeadInfo();
  } else {
    hands.RefreshRoleHeadInfo();
  }
}

void Step_TransportFurniture::UpgradeCapacity() {
  // Before InitRole the player has no carrier that could be filled.
  if (HandTileListDic.Contains(player.Get())) GetTileFromOther();
}

void Step_TransportFurniture::GetTileFromOther() {
  if (isDiamondStage() || SkillBuffManager::Instance()->CurrentUseItem != ESkillBuffType::快速补给) return;
  const float share = NewConfig::data_SkillBuffConfig().skill_1_value;
  // A share of the base capacity, rounded up and limited by the stack: with 15 and a share of 0.5,
  // 8 boxes drop in, or 5 if only 5 are left.
  const int count = std::min(CeilToInt(RoleData::BaseAndSkinData->capacity * share), BoxesInStack());
  for (int i = 0; i < count; ++i) HandsOf(player).DropIn(TakeFromStack(), i);
  RefreshRoleHeadInfo();
  RefreshBoxCount();
}

void Step_TransportFurniture::UpgradeRoleAndToolCart() {
  if (const auto* cart = dynamic_cast<CartToolsLogic*>(player->roleToolsLogic.Get()))
    cart->transportObj->SetActive(true);
  HandsOf(player).InitTilesToRoleOrCart();
}

// Placing

void Step_TransportFurniture::TiggerArea(Collider* other, SceneObject* selfObj) {
  // Translates a touch of the slot's receiver into an entry of the slot's hint, so both kinds of
  // contact take the same path through SelfOnTriggerEnter.
  const SceneObject* receiver = other->Object();
  if (receiver->name != kReceiver || isSuccess) return;
  SelfOnTriggerEnter(receiver->Parent()->NeedChild(kHint)->Need<engine::BoxCollider>(),
                     selfObj->NeedInParents<Src_PlayerControl>());
}

// Marks the slot as taken as soon as a box flies to it, so that nobody else throws a box there. From then on,
// the piece is an obstacle, though still invisible.
void Step_TransportFurniture::ClaimSlot(SceneObject* hint, Src_BaseRoleControl* role) {
  const auto judge = std::ranges::find_if(stepJudgeInteractionUseObjList,
                                          [hint](const auto& room) { return !room->IsInteracted(hint); });
  // Tested before anything changes, so a worker with empty hands leaves the slot open for others.
  if (judge == stepJudgeInteractionUseObjList.end() || HandsOf(role).HeldCount() == 0) return;
  (*judge)->RemoveObj(hint);
  // Activates the collider that MakeWay measures, so the workers hop aside after this.
  ShowPiece(hint, false);
  for (const Ref<Src_PlayerControl> worker : player->listPlayerAndEmployee)
    MakeWay(worker->Object(), hint->Parent()->NeedChild(kFurniture));

  if (role == player) {
    if (t >= audioMinTime) t = 0;
    PlayManager::instance->gameUI->HideRoleHeadInfo();
  }
  if (role == player && !role->IsPlannerOn()) {
    guideInterval = 0;
    targetGuideObj = nullptr;
    TryGuideComplete(EGuideState::FirstWork);
  }

  const Ref<SceneObject> box = HandsOf(role).TakeTop();
  box->SetParent(LayerManager::Instance()->StepTempLayer);  // the box lands even if the work ends meanwhile
  // The worker, the step or the hint's owner may go away during the flight, so the callback holds
  // Refs. The box is destroyed in any case, and unpacking happens only if the step still exists.
  Tween::Jump(box, hint->Position(), kJumpHeight, kJumpSeconds)
      .OnComplete([step = Ref(this), box, hint = Ref(hint), role = Ref(role)] {
        Destroy(box);
        if (step) step->Unpack(hint, role);
      });
}

void Step_TransportFurniture::Unpack(SceneObject* hint, Src_BaseRoleControl* role) {
  hint->SetActive(false);
  ShowPiece(hint, true);
  if (auto* feedback = hint->Parent()->GetInChildren<engine::EffectPlayer>(true)) feedback->Play();
  // Adds the piece to the Scenery, which draws all standing pieces together. This is skipped at the end of
  // the day, because the last pieces are still falling into place then.
  Delay(kSettleSeconds, [this, slots = Ref(hint->Parent()->Parent())] {
    if (!isSuccess) slots->GetOrAdd<engine::Scenery>()->Refresh();
  });
  // A box that lands after the end still reveals its piece, but no longer counts, earns gold or
  // changes the progress.
  if (isSuccess) return;

  MoveOn(role);
  ++m_currentFurnitureCount;
  GoldManager::instance->EarnGoldByPut(m_currentFurnitureCount, 1);
  if (role == player)
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().放家具);
  if (!levelNode) return UpdateProgressBar();
  UpdateRoomProgress();
  if (progress >= 1) EnterDiamondStage();
}

// The end

void Step_TransportFurniture::EnterDiamondStage() {
  // Keeps a second call from adding another stage and beginning it again.
  if (isDiamondStage()) return;
  diamondStage = Add<DiamondStage>();
  diamondStage->Begin(this);
}

void Step_TransportFurniture::CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {
  if (isDiamondStage()) diamondStage->CollectFragment(fragment, role);
}

// Places what is left, so that everybody cheers in a furnished garden even after an early finish.
void Step_TransportFurniture::GameSuccess() {
  // Boxes left on the stack go into the wave to be taken away, and the pieces of the judges' slots
  // to be brought in. The wave is filled before the base class ends the step.
  WorkWave& wave = WorkWave::Over(*this);
  for (SceneObject* box : outerFurnitureRootTrans->Children()) wave.Take(box);
  for (const auto& judge : stepJudgeInteractionUseObjList) {
    for (const auto& [hint, state] : judge->objDic()) {
      hint->SetActive(false);
      ShowPiece(hint, true);
      wave.Bring(hint->Parent()->NeedChild(kFurniture));
    }
  }
  BaseStepClass::GameSuccess();
}

// Finishes all slots at once, whether claimed or not, without counting pieces or earning gold.
// Hands and judges are emptied too, so nobody has a box left to place or a slot to claim.
void Step_TransportFurniture::TransportFurnitureComplete() {
  for (const Ref<SceneObject> slots : innerFurnitureRootTrans) {
    for (const SceneObject* slot : slots->Children()) {
      SceneObject* hint = slot->NeedChild(kHint);
      hint->SetActive(false);
      ShowPiece(hint, true);
    }
  }
  for (const auto& [role, hands] : HandTileListDic) hands->Clear();
  for (const auto& judge : stepJudgeInteractionUseObjList) judge->RemoveAllObj();
}
