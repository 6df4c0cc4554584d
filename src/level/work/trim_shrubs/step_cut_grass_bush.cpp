#include "level/work/trim_shrubs/step_cut_grass_bush.h"

#include "engine/audio/audio_source.h"
#include "engine/graphics/shell_grass.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/plot/cell_grass.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/trim_shrubs/src_role_cut_grass_bush.h"

namespace {
constexpr float kCellSide = 0.04f;

// Below its wild leaves nobody sees it before the first cut, and it has a third of a shrub's vertices.
void ShowTrimmed(const SceneObject* uncut, bool shown) {
  uncut->Parent()->NeedInParents<engine::Renderer>()->SetEnabled(shown);
}
}  // namespace

void Step_CutGrassBush::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayGrids();
  const SceneObject& shrubs = *gardenLogic->currStepTs;
  paintHeight_ = Ref(shrubs.FindContaining("Plane"))->Position().y;
  InitCutPlugin();
  GrassStep::Init(node, thePlayer);
  CountItemsBy("mowing_shrub_drop_percent");
  idleMotor_ = player->roleToolsField->cutGrassBushArtObj->GetInChildren<engine::AudioSource>();
  StartRoutine(IEnum_CheckArrowCommon_Cell());
  InitCompanions()->SetSupplyLocation(TriggerOf(Area(kChargingArea)), false);
}

void Step_CutGrassBush::LayGrids() {
  if (const CellGrass* built = GrassByCells()) {
    for (const auto& grid : built->judgeInteractionUseCells) AddGrid(grid);
    return;
  }
  for (const auto* mesh : gardenLogic->currStepTs->GetAllInChildren<engine::ShellGrass>()) {
    AddGrid(std::make_shared<JudgeInteractionUseCell>(mesh->Object(), kCellSide, EPlaneModel::XZ));
    uncut_.push_back(mesh->Object());
    ShowTrimmed(mesh->Object(), false);
  }
}

void Step_CutGrassBush::InitRole(Src_BaseRoleControl* role) {
  AddStackCarrier(role);
  role->roleToolsField->sphereTriggerTrans->SetActive(true);
  if (role->relationship != ERelationship::Dog) role->Add<Src_RoleCutGrassBush>()->Init(this, role);
}

void Step_CutGrassBush::SelfUpdate() {
  GrassStep::SelfUpdate();
  // Only a player who plays by himself has this. Nobody trims without his charge, so he must fetch more.
  if (auto* supply = player->Get<AIOutCom_Supply>())
    supply->SetSupplyPercent(handler_electricity->leftElectricity());
}

void Step_CutGrassBush::ClearCells(size_t shrub, std::span<const GridCell> cells) {
  if (const CellGrass* built = GrassByCells()) {
    for (const GridCell cell : cells) {
      if (SceneObject* tuft = built->bushGrassObjs.at(shrub).At(cell.row, cell.column))
        tuft->SetActive(false);
    }
    return;
  }
  ShowTrimmed(uncut_.at(shrub), true);
  if (stepJudgeInteractionUseCellList.at(shrub)->IsAllInteracted())
    uncut_.at(shrub)->SetActive(false);  // with the twigs that reach beyond its grid
}

void Step_CutGrassBush::GameSuccess() {
  GrassStep::GameSuccess();
  for (const auto& [role, tool] : m_rolePaintDic) {
    if (role)
      role->roleToolsField->cutGrassBushArtObj->SetActive(false);  // the cheer would swing it into his face
  }
  if (progressPart1 < kHalf) return;
  for (const Ref<SceneObject>& rest : uncut_) {  // the last few leaves fall by themselves
    ShowTrimmed(rest, true);
    rest->SetActive(false);
  }
}
