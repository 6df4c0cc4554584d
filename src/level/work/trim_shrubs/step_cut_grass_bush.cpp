/*
 * Sets up and runs the trimming of a group of shrubs. Furnish() prepares the container with a
 * platform above each shrub, a paint plane and the leaves. Init() then lays one grid per shrub,
 * either taken from CellGrass or built from the leaf meshes. The trimmers report their cut cells
 * to ClearCells(), which hides single tufts or swaps wild leaves for the trimmed shape.
 * GameSuccess() finishes the shrubs that still have leaves.
 */
#include "level/work/trim_shrubs/step_cut_grass_bush.h"

#include "engine/graphics/shell_grass.h"
#include "engine/navigation/nav_obstacle.h"
#include "level/companions/ai_signals.h"
#include "level/companions/ai_step_handler.h"
#include "level/plot/cell_grass.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/saved_positions.h"
#include "level/plot/src_garden_logic.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/stage/work_wave.h"
#include "level/work/grass/cut_grass_handler_electricity.h"
#include "level/work/grass/open_params.h"
#include "level/work/trim_shrubs/src_role_cut_grass_bush.h"

using namespace construction;

namespace {
constexpr float kCellSide = 0.04f;
constexpr float kPaintHeight = 1;
constexpr float kPlatformAboveShrub = 0.5f;

// Shows or hides a shrub's trimmed shape. The wild leaves cover it until the first cut, and not drawing it
// until then saves a third of the shrub's vertices.
void ShowTrimmed(const SceneObject* uncut, bool shown) {
  // The search starts at the parent, or it would find the renderer of the leaves themselves.
  uncut->Parent()->NeedInParents<engine::Renderer>()->SetEnabled(shown);
}

void FitShrubPlatforms(SceneObject* container) {
  SceneObject* pattern = Required(container->FindChild("BallPlatform"), "a BallPlatform with its shrubs");
  // Found by position: the shrubs must be the container's second child.
  for (const SceneObject* shrub : Required(container->Child(1), "a group of shrubs")->Children()) {
    const Vec3 size = RendererOf(shrub, "each shrub")->WorldBounds().Size();
    // Half the shrub's height plus the gap, measured from its position: a shrub 1.2 high gets its
    // platform 1.1 above that point.
    const Ref<SceneObject> platform =
        Copy(pattern, container, shrub->Position() + kUp * (size.y / 2 + kPlatformAboveShrub));
    // Reset first, so that WorldScale() below gives only the scale of the parents. Under parents
    // scaled by 2, a shrub 3 wide then gets a local scale of 1.5, which is 3 wide in the world.
    platform->SetLocalScale(kOne);
    // The platform's mesh is an upright sheet, rotated to lie flat. So its height covers the shrub's depth.
    const Vec3 scale = Vec3(size.x, size.z, 1) / platform->WorldScale();
    platform->SetLocalScale(scale);
    // Repeats the texture in proportion, so its pattern isn't stretched: a platform twice as wide
    // as the pattern object shows it twice as often. Each platform needs its own material for
    // this, as the sizes differ.
    RendererOf(platform, "BallPlatform")
        ->OwnMaterial()
        ->SetTextureScale("_MainTex", Vec2(scale / pattern->LocalScale()));
  }
  // Only after the loop, which copies it and reads its scale, and before the obstacles are made,
  // so that it doesn't become one.
  DestroyNow(pattern);

  MakeBoxesObstacles(container);
  for (auto* obstacle : container->GetAllInChildren<engine::NavObstacle>()) obstacle->SetCentre(kZero);
}

}  // namespace

// Preparing the garden's container

void Step_CutGrassBush::Furnish(HouseGeneractor& builder, SceneObject* container) {
  MoveToSavedPosition(container, *builder.levelConfig);
  FitShrubPlatforms(container);
  const auto paint = [&] {
    builder.SpawnPaintPlane(container, builder.levelConfig->template_cutGrassLand_paintPlane, kPaintHeight);
  };
  // Both callbacks refer to local variables, so they must not be kept after Furnish() returns.
  builder.CreateGrassSurface(container,
                             {.paint = paint, .plant = [&] { return builder.SpwanBushGrass(container); }});
}

void Step_CutGrassBush::ShowDone(SceneObject* container) {
  container->SetActive(true);
  for (const auto* grass : container->GetAllInChildren<engine::ShellGrass>())
    grass->Object()->SetActive(false);
}

// The work

GrassWork Step_CutGrassBush::Work() {
  const OpenParams_CutGrass& tuning = *OpenParams_CutGrass::Cached();
  return {.toolSize = tuning.grassCutBushParticleSize,
          .charge = tuning.electricity_bush,
          .use = tuning.electricityConsume,
          .drains = tuning.isOpenElectricityFunc_bush,
          .dropsStacks = true,
          .pushAside = tuning.grassStackDropHorForce_bush,
          .pushUp = tuning.grassStackDropUpForce_bush};
}

void Step_CutGrassBush::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayGrids();
  const SceneObject& shrubs = *gardenLogic->currStepTs;
  paintHeight_ = shrubs.NeedContaining("Plane")->Position().y;
  InitCutPlugin(Work());
  GrassStep::Init(node, thePlayer);
  CountItemsBy("mowing_shrub_drop_percent");
  StartRoutine(IEnum_CheckArrowCommon_Cell());
  InitCompanions()->SetSupplyLocation(TriggerOf(Area(kChargingArea)), /*finalNeedFull=*/false);
}

void Step_CutGrassBush::LayGrids() {
  // Here uncut_ stays empty, because the tufts are hidden one by one. Code that reads uncut_ by
  // index must rule out this case first, as ClearCells() does.
  if (const CellGrass* built = GrassByCells()) {
    for (const auto& grid : built->judgeInteractionUseCells) AddGrid(grid);
    return;
  }
  for (const auto* mesh : gardenLogic->currStepTs->GetAllInChildren<engine::ShellGrass>()) {
    AddGrid(std::make_shared<JudgeInteractionUseCell>(mesh->Object(), kCellSide, EPlaneModel::XZ));
    // Added together with its grid, so that one index finds both. ClearCells() relies on this.
    uncut_.push_back(mesh->Object());
    ShowTrimmed(mesh->Object(), false);
  }
}

void Step_CutGrassBush::InitRole(Src_BaseRoleControl* role) {
  AddStackCarrier(role);
  role->roleToolsField->sphereTriggerTrans->SetActive(true);
  // Dogs carry stacks but get no trimmer.
  if (role->relationship != ERelationship::Dog) role->Add<Src_RoleCutGrassBush>()->Init(this, role);
}

void Step_CutGrassBush::SelfUpdate() {
  GrassStep::SelfUpdate();
  // Only a player controlled by the AI has this component. It tells the AI when to recharge.
  if (auto* supply = player->Get<AIOutCom_Supply>())
    supply->SetSupplyPercent(handler_electricity->leftElectricity());
}

void Step_CutGrassBush::ClearCells(size_t shrub, std::span<const GridCell> cells) {
  if (const CellGrass* built = GrassByCells()) {
    for (const GridCell cell : cells) {
      // A cell may have no tuft.
      if (SceneObject* tuft = built->bushGrassObjs.at(shrub).At(cell.row, cell.column))
        tuft->SetActive(false);
    }
    return;
  }
  // The first cut reveals the trimmed shape beneath the leaves; later cuts repeat this without
  // effect. The leaves' object stays active until the whole grid is cut, since it still shows the
  // uncut rest.
  ShowTrimmed(uncut_.at(shrub), true);
  if (stepJudgeInteractionUseCellList.at(shrub)->IsAllInteracted())
    uncut_.at(shrub)->SetActive(false);  // also hides the twigs outside the grid
}

void Step_CutGrassBush::GameSuccess() {
  GrassStep::GameSuccess();
  for (const auto& [role, tool] : m_rolePaintDic) {
    // The cheer would swing the trimmer into the worker's face.
    if (role) role->roleToolsField->cutGrassBushArtObj->SetActive(false);
  }
  WorkWave& wave = WorkWave::Over(*this);
  for (const Ref<SceneObject> rest : uncut_) {  // empty if CellGrass replaces the leaves
    // Shrubs that were cut completely are already hidden and need no turn in the wave.
    if (!rest->IsActive()) continue;
    // Each shrub changes when the wave reaches it. The shape appears in the same call that hides
    // the leaves, so there is no moment without either. The Ref is copied into the callback, which
    // runs after this loop has ended.
    Delay(wave.SecondsUntil(rest), [rest] {
      ShowTrimmed(rest, true);
      rest->SetActive(false);
    });
  }
}
