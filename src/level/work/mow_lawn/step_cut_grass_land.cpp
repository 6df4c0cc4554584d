#include "level/work/mow_lawn/step_cut_grass_land.h"

#include "engine/audio/audio_source.h"
#include "engine/graphics/shell_grass.h"
#include "engine/physics/rigid_body.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/props/prop_buff_manager.h"
#include "level/roles/back_carrier_manager.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "level/temp_game_data.h"
#include "level/work/crash_tile_fragment.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/cut_grass_handler_progress.h"
#include "level/work/mow_lawn/src_role_cut_grass_land.h"
#include "state/feed_back_manager.h"
#include "state/role_data.h"
#include "state/spec_level_handle.h"
#include "state/tables/new_config.h"

namespace {

constexpr EnumGameStepType kKind = EnumGameStepType::割草_草坪;
constexpr float kHalf = 0.5f;
constexpr float kCutEnough = 0.98f;  // nobody hunts for the last blades
constexpr int kStacksInARow = 2;     // a full back leaves in six rows, which fills the throw's time
constexpr float kRowFlightSeconds = 0.35f;
constexpr char kTrigger[] = "触发区域";
constexpr char kCan[] = "垃圾桶";
constexpr char kChargingArea[] = "燃料补充区域";

const CellGrass* GrassByCells() { return MainGameScene::instance->houseGeneractor->CellGrassOf(kKind); }

// None unless this is the trigger of a can. Those of the other areas bear the same name.
SceneObject* CanOf(const Collider* trigger) {
  const SceneObject* object = trigger->Object();
  return object->name == kTrigger && object->Parent() ? object->Parent()->FindInChildren(kCan) : nullptr;
}

void SetAtCan(Src_BaseRoleControl* role, bool isThere) {
  if (auto* thrower = role->Get<AIOutCom_TriggerThrow>()) thrower->SetInArea(isThere);
}

}  // namespace

// Beginning

void Step_CutGrassLand::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayGrids();
  InitCutPlugin();
  BaseStepClass::Init(node, thePlayer);
  levelDrop_ = CutGrassHandler_Progress::LevelDrop();
  totalItemCount =
      ToInt(ShareOf(autoCompleteProgress * 100, NewConfig::CommonValue("mowing_lawn_drop_percent")));
  idleMotor_ = player->roleToolsField->cutGrassLandArtObj->GetInChildren<engine::AudioSource>();
  GoldManager::instance->Init();
  StartRoutine(IEnum_CheckArrowCommon_Cell());
  InitCompanions();
}

void Step_CutGrassLand::LayGrids() {
  const auto addWork = [this](const std::shared_ptr<JudgeInteractionUseCell>& grid) {
    stepJudgeInteractionUseCellList.push_back(grid);
    totalCellCount += grid->GetTotalWaitInteractedCountNotBelong(JudgeInteractionUseCell::kNoOwner);
  };

  if (const CellGrass* built = GrassByCells()) {
    std::ranges::for_each(built->judgeInteractionUseCells, addWork);
  } else {
    const auto meshes = gardenLogic->currStepTs->GetAllInChildren<engine::ShellGrass>();
    Log("m_judgeInteractionUseCell count:", meshes.size());
    for (const engine::ShellGrass* mesh : meshes) {
      const engine::Material& material = *mesh->Get<engine::Renderer>()->SharedMaterial();
      const auto grid = std::make_shared<JudgeInteractionUseCell>(mesh->Object(), CutGrassData::kGridSize,
                                                                  CutGrassData::kGridSize, EPlaneModel::XZ,
                                                                  CheckUVScale(material), false);
      for (const GridCell bare : CutGrassData::LoadMaskTextureCompleted(
               material.GetTexture("_TerrainMask").get(), "CutGrassMaskTexture_cutGrassLand", "G")) {
        grid->SetOriginMaskTexturePos(bare);
      }
      addWork(grid);
      Log("totalCellCount", totalCellCount);
    }
  }
  if (totalCellCount == 0) Error("The lawn has no grass.");

  CutGrassData::grassPosList->clear();
  CutGrassData::grassPosList->reserve(totalCellCount);
}

const GrassObjGrid* Step_CutGrassLand::grassObjs() const {
  const CellGrass* built = GrassByCells();
  return built ? &built->grassObjs : nullptr;
}

void Step_CutGrassLand::InitCutPlugin() {
  CutGrassData::SetGrassUpDirection(GrassUpDirection::朝上);
  handler_cutGrass = Add<CutGrassHandler_Progress>();
  handler_electricity = Add<CutGrassHandler_Electricity>();
}

void Step_CutGrassLand::InitRole(Src_BaseRoleControl* role) {
  auto* carrier = role->Add<BackCarrierManager>();
  carrier->singleLayerCapacity = kStacksInARow;
  carrier->jumpT = kRowFlightSeconds;
  carrier->Init(role, gardenLogic->currGabageBarrelObjTs);
  BackCarrierManagerDic[role] = carrier;
  role->roleToolsField->sphereTriggerTrans->SetActive(true);
  role->Add<AIOutCom_TriggerThrow>()->SetRole(role)->SetThrowAction_MulPos(
      [step = Ref(this)](Src_BaseRoleControl* thrower, bool isTrigger, SceneObject* can) {
        if (step) step->RecoverGoods(thrower, isTrigger, can);
      });

  if (role->relationship == ERelationship::Dog) return;
  auto* mower = role->Add<Src_RoleCutGrassLand>();
  mower->Init(this, role, stepJudgeInteractionUseCellList);
  m_rolePaintDic[role] = mower;
}

void Step_CutGrassLand::InitCompanions() {
  SceneObject* stacks = handler_cutGrass->grassFragmentContainerTs;
  const auto carryStacks = [&](AIStepHandler* handler) {
    if (*SpecLevelHandle::s_canEnter) {
      handler->SetClearBagLocation(gardenLogic->allGarbageBarrelPos, stacks);
    } else {
      handler->SetClearBagLocation(gardenLogic->currGabageBarrelAreaTs->FindChild(kTrigger), stacks);
    }
    return handler->SetCollectItem(stacks);
  };
  carryStacks(Add<AIStepHandler_GirlFriend>())->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
  carryStacks(Add<AIStepHandler_Dog>())->SetFollowTarget(player->Object());
}

// At work

void Step_CutGrassLand::SelfUpdate() {
  if (handler_cutGrass) {
    UpdateProgressBar();
    if (idleMotor_ && WriteTempGameData::TempGameData().StepCompletePercent >= 100)
      idleMotor_->SetEnabled(false);
  }
  for (const auto& [role, mower] : m_rolePaintDic) {
    if (mower) mower->SelfUpdate();
  }
  SetBasePlayerCurrentCapacityRatio(ShareOf(CarrierOf(player)->CollectedCrashTilesCount(), player->capacity));
  BaseStepClass::SelfUpdate();
}

float Step_CutGrassLand::GetProgress() {
  int cut = 0;
  for (const auto& grid : stepJudgeInteractionUseCellList) cut += grid->InteractedCount();
  progressPart1 = std::min(kHalf, ShareOf(cut, totalCellCount) * kHalf / kCutEnough);
  progressPart2 = ShareOf(throwGarbageNum, levelDrop_) * kHalf;
  return progressPart1 + progressPart2;
}

void Step_CutGrassLand::ArrowUpdate() {
  if (_v == kZero) {
    player->ArrowHide();
  } else {
    player->ArrowUse(_v, kZero, true);
  }
}

// No frame of work follows in which the mowers could notice that they stand still.
void Step_CutGrassLand::GameSuccess() {
  BaseStepClass::GameSuccess();
  for (const auto& [role, mower] : m_rolePaintDic) {
    if (mower) mower->SwitchOff();
  }
  if (idleMotor_) idleMotor_->SetEnabled(false);
}

// The stacks

void Step_CutGrassLand::CollectFragment(CrashTileFragment* fragment, Src_BaseRoleControl* role) {
  if (fragment->isReadyRecycling || PropBuffManager::Instance()->GetPropBool(EItemsType::吸铁石)) {
    CollectSceneObject(fragment->Object(), role);
  }
}

void Step_CutGrassLand::CollectSceneObject(SceneObject* stack, Src_BaseRoleControl* role) {
  BackCarrierManager* carrier = CarrierOf(role);
  if (!carrier || carrier->IsFull() || carrier->IsPull || !std::erase(WaitCollectedItems, stack)) return;
  carrier->AddToBackCarrier(stack, StepData(kKind).data().item_spacing, 1);
  Destroy(stack->Get<engine::RigidBody>());
  Destroy(stack->Child(0)->Get<Collider>());
  progressInRoom = ShareOf(totalItemCount - std::ssize(WaitCollectedItems), totalItemCount);
}

void Step_CutGrassLand::RemoveFragment(SceneObject* stack) {
  std::erase(WaitCollectedItems, stack);
  BaseStepClass::RemoveFragment(stack);
}

void Step_CutGrassLand::RecoverGoods(Src_BaseRoleControl* role, bool isTrigger, SceneObject* garbageCanTs) {
  BackCarrierManager* carrier = CarrierOf(role);
  if (!carrier) return;
  const int count = carrier->CollectedCrashTilesCount();
  if (count > 0 && isTrigger && role == player) {
    FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  }
  countForProgress -= count;
  GoldManager::instance->EarnGoldByDrop(count);
  if (isTrigger) {
    pullGarbageTime = carrier->PullToTrushCan(garbageCanTs);
  } else {
    carrier->CleanGarbage();
  }
  throwGarbageNum += count;
}

void Step_CutGrassLand::UpgradeCapacity() {
  BaseStepClass::UpgradeCapacity();
  if (SkillBuffManager::Instance()->CurrentUseItem == ESkillBuffType::快速回收)
    RecoverGoods(player, false, nullptr);
}

// The areas

void Step_CutGrassLand::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (SceneObject* can = CanOf(other)) {
    RecoverGoods(role, true, can);
    SetAtCan(role, true);
  }
  const SceneObject* area = other->Object()->Parent();
  if (area && area->name == kChargingArea)
    handler_electricity->ReplenishElectricity(other->Object()->Position());
}

void Step_CutGrassLand::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (CanOf(other)) SetAtCan(role, false);
}
