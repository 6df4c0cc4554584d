#include "level/work/shovel_turf/step_shovel_grass_land.h"

#include "engine/physics/collider.h"
#include "framework/tessel/alive_duration.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/level_goods.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/role_markers.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/cut_grass_handler_progress.h"
#include "level/work/grass/open_params.h"
#include "level/work/idle_guide.h"
#include "level/work/shovel_turf/src_role_shovel_grass_land.h"
#include "level/work/shovel_turf/turf_bag.h"

namespace {
constexpr int kPayments = 100;           // one for each percent
constexpr float kIntoBagSeconds = 0.6f;  // until a picked-up roll has shrunk to nothing and is destroyed
}  // namespace

// Beginning

GrassWork Step_ShovelGrassLand::Work() {
  const OpenParams_CutGrass& tuning = *OpenParams_CutGrass::Cached();
  return {.toolSize = tuning.shovelGrassParticleSize, .use = tuning.electricityConsume};
}

void Step_ShovelGrassLand::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayLawnGrids(LawnPieces::First);
  Log("CutGrass Land Count:", totalCellCount);
  InitCutPlugin(Work());
  GrassStep::Init(node, thePlayer);
  totalItemCount = LevelGoods();
  GoldManager::instance->SetStepAmount(kPayments);
  StartRoutine(IEnum_CheckArrow());

  // `stacks` stays empty, so that the AI sends nobody to fetch a roll. Only the worker who cut a roll can
  // pick it up.
  SceneObject* stacks = handler_cutGrass->grassFragmentContainerTs;
  SendToCan(Add<AIStepHandler_GirlFriend>(), stacks)
      ->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
  Add<AIStepHandler_Dog>()
      ->SetNoHideBones()
      ->SetDogShovelWork()
      ->SetClearBagLocation(TriggerOf(gardenLogic->currGabageBarrelAreaTs), stacks)
      ->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
}

void Step_ShovelGrassLand::InitRole(Src_BaseRoleControl* role) {
  AddBackCarrier(role);
  AddThrower(role);
  role->roleToolsField->sphereTriggerTrans->SetActive(true);
  role->Add<Src_RoleShovelGrassLand>()->Init(this, role);
}

// At work

float Step_ShovelGrassLand::GetProgress() {
  progressPart1 = std::min(kHalf, CutShare() * kHalf / kCutEnough);
  progressPart2 = throwGarbagePercent * kHalf;
  return progressPart1 + progressPart2;
}

// The cutters are updated in SelfFixedUpdate. This only makes companions stop lifting once the lawn is done.
// Otherwise they would hunt for the last bits of turf instead of emptying their bags.
void Step_ShovelGrassLand::UpdateTools() {
  if (!IsAllCut()) return;
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (role && role->relationship != ERelationship::Dog) role->Object()->GetOrAdd<AIOutCom_WorkForceEnd>();
  }
}

void Step_ShovelGrassLand::ReportCapacity() {
  SetBasePlayerCurrentCapacityRatio(ShareOf(player->Need<TurfBag>()->bagPercent(), basePlayerTotalRatio));
}

Routine Step_ShovelGrassLand::IEnum_CheckArrow() {
  return GuideIdlePlayer(this, [this]() -> std::optional<Vec3> {
    const TurfBag& bag = *player->Need<TurfBag>();
    if (!bag.isBagFull() && (!IsAllCut() || bag.Cells() == 0)) return {};
    return gardenLogic->currGabageBarrelAreaTs->Position();
  });
}

// Rolls and bags

void Step_ShovelGrassLand::CollectSceneObject(SceneObject* roll, Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = CarrierOf(role);
  const ShovelOwner* owner = roll->Get<ShovelOwner>();
  if (!carrier || carrier->IsPull || !owner || owner->role != role || !std::erase(WaitCollectedItems, roll))
    return;
  carrier->AddToBackCarrier(roll, /*upDistance=*/0, /*finalScale=*/0);
  Destroy(roll->NeedChild(0)->Get<Collider>());
  roll->Add<AliveDuration>()->setDuration(kIntoBagSeconds);
  progressInRoom = ShareOf(totalItemCount - std::ssize(WaitCollectedItems), totalItemCount);
  ThrowLastPieces();
}

void Step_ShovelGrassLand::RecoverGoods(Src_BaseRoleControl* role, bool isTrigger,
                                        SceneObject* garbageCanTs) {
  TurfBag* bag = role->Get<TurfBag>();
  if (!bag || bag->Cells() == 0) return;
  // Adds up cells rather than shares, so that the total is exact after the last bag.
  thrownCells_ += bag->Cells();
  throwGarbagePercent = std::min(ShareOf(thrownCells_, totalCellCount) / kCutEnough, 1.f);
  GoldManager::instance->EarnGoldByPut(ToInt(throwGarbagePercent * kPayments), 1);
  if (isTrigger) {
    PlayPaySound(role);
    bag->BagGrassRollFlyToGarbage(garbageCanTs ? garbageCanTs : gardenLogic->currGabageBarrelObjTs.Get());
  } else {
    Ref(CarrierOf(role))->CleanGarbage();
  }
  bag->Empty();
}
