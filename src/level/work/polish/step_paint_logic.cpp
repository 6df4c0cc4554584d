#include "level/work/polish/step_paint_logic.h"

#include "level/companions/ai_step_handler.h"
#include "level/gold_manager.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/src_garden_logic.h"
#include "level/plot/src_level_node.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/work/door_stations.h"
#include "level/work/grass/cut_grass_data.h"
#include "level/work/idle_guide.h"
#include "level/work/polish/src_role_paint.h"
#include "state/feed_back_manager.h"

namespace {

constexpr float kCanBesidePad = 0.2f;
constexpr float kPolishedEnough = 0.98f;
constexpr int kPlainGridSize = 64;  // of a floor without a mask

}  // namespace

// Beginning

void Step_PaintLogic::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayGrid();
  BaseStepClass::Init(node, thePlayer);
  GoldManager::instance->Init();
  InitCompanions();
  StartRoutine(IEnum_CheckArrow());
}

void Step_PaintLogic::LayGrid() {
  const Src_LevelNode& floors = *gardenLogic->currStepTs->NeedInChildren<Src_LevelNode>();
  floors.groundBurnishingObj->SetPosition(kUp * floors.groundBurnishingObj->Position().y);

  const LevelConfig& layout = *MainGameScene::instance->houseGeneractor->levelConfig;
  std::shared_ptr<JudgeInteractionUseCell> grid;
  if (layout.polishMaskTexture2D) {
    const bool keepsShape = layout.polishUVScaleValue == 1;
    const Vec3 size =
        keepsShape ? layout.groundSize : Vec3(std::max(layout.groundSize.x, layout.groundSize.z));
    grid = std::make_shared<JudgeInteractionUseCell>(floors.Plane_PaintDirtyFloor->Position(), size,
                                                     CutGrassData::kGridSize, CutGrassData::kGridSize,
                                                     EPlaneModel::XZ, keepsShape);
    Log("polishUVScaleValue:", layout.polishUVScaleValue);
    for (const GridCell bare :
         CutGrassData::LoadMaskTextureCompleted(layout.polishMaskTexture2D.get(), "PolishMaskTexture", "R")) {
      grid->SetOriginMaskTexturePos(bare);
    }
  } else {
    grid = std::make_shared<JudgeInteractionUseCell>(floors.Plane_PaintDirtyFloor, kPlainGridSize,
                                                     kPlainGridSize, EPlaneModel::XZ, false, false);
  }
  stepJudgeInteractionUseCellList = {grid};
  totalCellCount = grid->GetTotalWaitInteractedCountNotBelong(JudgeInteractionUseCell::kNoOwner);
  if (totalCellCount == 0) Error("The floor has nothing to polish.");
}

void Step_PaintLogic::InitConfTools() {
  const DoorStation can = StandCanBesideDoor(*levelNode, "PaintTrigger", kCanBesidePad);
  toolsObj = can.prop;
  toolsTriggerArea = can.area->NeedChild(0);
}

void Step_PaintLogic::InitRole(Src_BaseRoleControl* role) {
  auto* mop = role->Add<Src_RolePaint>();
  mop->Init(this, role, stepJudgeInteractionUseCellList);
  m_rolePaintDic[role] = mop;
}

void Step_PaintLogic::InitCompanions() {
  SceneObject* can = gardenLogic->currGabageBarrelAreaTs->NeedChild(kCanTrigger);
  for (AIStepHandler* handler : std::initializer_list<AIStepHandler*>{
           Add<AIStepHandler_GirlFriend>(), Add<AIStepHandler_Dog>()->SetDogPolishWork()}) {
    handler->SetSupplyLocation(can, true)->SetJudgeInteractionUseCell(stepJudgeInteractionUseCellList);
  }
}

// At work

float Step_PaintLogic::HalfOfProgress(float shareOfFloor) {
  return std::min(kHalf, shareOfFloor * kHalf / kPolishedEnough);
}

float Step_PaintLogic::GetProgress() {
  int polished = 0;
  for (const auto& grid : stepJudgeInteractionUseCellList) polished += grid->InteractedCount();
  progressPart1 = HalfOfProgress(ShareOf(polished, totalCellCount));
  return progressPart1 + progressPart2;
}

void Step_PaintLogic::SelfUpdate() {
  for (const auto& [role, mop] : m_rolePaintDic) {
    if (mop) mop->SelfUpdate();
  }
  ArrowUpdateHandle();
}

void Step_PaintLogic::SelfFixedUpdate() {
  for (const auto& [role, mop] : m_rolePaintDic) {
    if (mop) mop->SelfFixedUpdate();
  }
}

void Step_PaintLogic::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (Src_RolePaint* mop = m_rolePaintDic.Get(role)) mop->SelfOnTriggerEnter(other);
}

void Step_PaintLogic::SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) {
  if (Src_RolePaint* mop = m_rolePaintDic.Get(role)) mop->SelfOnTriggerExit(other);
}

Src_RolePaint* Step_PaintLogic::PlayersMop() const { return m_rolePaintDic.Get(player.Get()); }

void Step_PaintLogic::UpgradeCapacity() {
  BaseStepClass::UpgradeCapacity();
  if (Src_RolePaint* mop = PlayersMop()) {
    mop->SwitchInit(mop->UsedRatio());
    mop->RecoverGoodsFromOther();
  }
}

// A new rank brings a new tank, which has to show the water of the old one.
void Step_PaintLogic::UpgradeTools() {
  if (Src_RolePaint* mop = PlayersMop()) mop->SwitchInit(mop->UsedRatio());
}

void Step_PaintLogic::UpgradeRoleAndToolCart() {
  Src_RolePaint& mop = *player->Need<Src_RolePaint>();
  const float used = mop.UsedRatio();
  BaseStepClass::UpgradeRoleAndToolCart();
  mop.Init(this, player, stepJudgeInteractionUseCellList);
  mop.SwitchInit(used);
}

// Guiding

// His tank is full, or there is nothing more to put into it.
bool Step_PaintLogic::MustPlayerPour() const {
  const float water = Ref(PlayersMop())->waterPercent;
  return water >= 1 || (water > 0 && progressPart1 >= kHalf);
}

Routine Step_PaintLogic::IEnum_CheckArrow() {
  return GuideIdlePlayer(
      this, [this] { return MustPlayerPour() ? gardenLogic->currGabageBarrelAreaTs.Get() : nullptr; });
}

void Step_PaintLogic::ArrowUpdateHandle() {
  if (_v == kZero || IsMainBarProgress100()) {
    player->ArrowHide();
  } else {
    player->ArrowUse(_v, kZero, false);
  }
}

// The end

void Step_PaintLogic::CleanItems() {
  VibrateManager::Instance()->StopLoopVibrate();
  gardenLogic->currStepTs->NeedInChildren("Plane_抛光地板")->SetActive(false);
}

// No frame of work follows in which the scrubbers could notice that they stand still.
void Step_PaintLogic::GameSuccess() {
  BaseStepClass::GameSuccess();
  for (const auto& [role, mop] : m_rolePaintDic) {
    if (mop) mop->SwitchOff();
  }
  CleanItems();
}
