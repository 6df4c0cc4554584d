// The surfaces for work on grass: a plane to paint on or, on some devices, single blades, one for every few
// cells.

#include "engine/assets/template.h"
#include "engine/graphics/shell_grass.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "level/plot/saved_positions.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/work/grass/cut_grass_data.h"

using namespace construction;

namespace {

using Templates = std::vector<std::shared_ptr<Template>>;

constexpr char kGrassParent[] = "Grass parent";
constexpr float kShrubCellSide = 0.04f;
constexpr float kMaxShift = 0.05f;  // random shift of each blade, which breaks up the rows

struct Planting {
  // Applies to rows and columns alike, so 2 gives one blade for 4 cells and 3 gives one for 9.
  int everyNth;
  bool isShifted = false;
  // In degrees about x. A lean of 0 also selects the random turn about y in Plant.
  float lean = 0;
};
constexpr Planting kOnLawn{.everyNth = 2};
constexpr Planting kOnWall{.everyNth = 2, .isShifted = true, .lean = -35};
// With cells of 0.04, blades stand 0.12 apart, so two neighbours that are shifted towards each
// other by 0.05 each still keep 0.02 between them.
constexpr Planting kOnShrub{.everyNth = 3, .isShifted = true};

// The result has a place for every cell of the grid, so a blade is found by the row and column of
// its cell, but only multiples of everyNth are filled. Of 5 by 5 cells with everyNth 2, rows and
// columns 0, 2 and 4 give at most 9 blades.
GrassObjGrid Plant(const JudgeInteractionUseCell& grid, const Templates& kinds, SceneObject* parent,
                   Planting how) {
  GrassObjGrid planted(grid.row(), grid.column());
  for (int row = 0; row < grid.row(); row += how.everyNth) {
    for (int column = 0; column < grid.column(); column += how.everyNth) {
      if (grid.IsInteracted(row, column)) continue;
      const Ref<SceneObject> grass = Copy(OneOf(kinds, "the builder's grass templates"), parent);
      const float shift = how.isShifted ? Random::Range(-kMaxShift, kMaxShift) : 0;
      grass->SetPosition(grid.GetWorldPos(row, column) + kForward * shift);
      // Upright blades are turned at random, or they would look like corduroy.
      grass->SetEulerAngles({how.lean, how.lean == 0 ? Random::Range(0.f, 360.f) : 0, 0});
      planted.Set(row, column, grass);
    }
  }
  return planted;
}

// Expects the surface as the container's first child, already in its final place, because the
// blades get world positions from the grid. A wall is gridded in XY and masked by the alpha of its
// main texture, a lawn in XZ by the green of its terrain mask.
CellGrass PlantSurface(SceneObject* container, const Templates& kinds, bool isWall, bool grows) {
  const SceneObject* surface = container->NeedChild(0);
  const engine::Material& material = *RendererOf(surface, "the grass's surface")->SharedMaterial();
  const auto grid = std::make_shared<JudgeInteractionUseCell>(
      surface, CutGrassData::kGridSize, CutGrassData::kGridSize, isWall ? EPlaneModel::XY : EPlaneModel::XZ,
      material.HasKeyword("UVSCALE"), grows);
  const std::vector<GridCell> bare =
      isWall ? CutGrassData::LoadMaskTextureCompleted(material.GetTexture("_MainTex").get(),
                                                      "CutGrassMaskTexture_cutGrassWall", "A")
             : CutGrassData::LoadMaskTextureCompleted(material.GetTexture("_TerrainMask").get(),
                                                      "CutGrassMaskTexture_cutGrassLand", "G");
  // This must come before Plant, which skips the cells that the grid reports as interacted.
  for (const GridCell cell : bare) grid->SetOriginMaskTexturePos(cell);

  // If the tufts are on the surface itself, only they are hidden: the soil must stay.
  if (auto* tufts = container->GetInChildren<engine::ShellGrass>()) {
    if (tufts->Object() == surface) {
      tufts->SetEnabled(false);
      if (!grows) RendererOf(surface, "the grass's surface")->OwnMaterial()->SetFloat("_CutAll", 0);
    } else {
      tufts->Object()->SetActive(false);
    }
  }
  // The parent is placed while it is still empty: moving it after planting would drag the blades
  // off their cells.
  SceneObject* parent = SceneObject::Create(kGrassParent, container);
  parent->SetPosition(surface->Position());
  return {.parent = parent,
          .grows = grows,
          .judgeInteractionUseCells = {grid},
          .grassObjs = Plant(*grid, kinds, parent, isWall ? kOnWall : kOnLawn)};
}

}  // namespace

// CreateGrassSurface stores an entry only when it plants blades, so a surface that is merely
// painted has none.
const CellGrass* HouseGeneractor::CellGrassOf(EnumGameStepType kind) const { return cellGrass_.Find(kind); }

// Without isGoogleDevice the surface is just painted. With it, blades are planted and remembered
// under the step's kind, and the paint plane is added only if EnablePaintPlane is set.
void HouseGeneractor::CreateGrassSurface(SceneObject* container, const GrassSurface& surface) {
  MoveToSavedPosition(container, *levelConfig);  // first, as the grid can't be moved later
  const bool byCells = GameConfig::instance->isGoogleDevice;
  // Relies on the container bearing the exact name of an EnumGameStepType value, as GardenInit
  // gives it.
  const EnumGameStepType kind = engine::ParseEnum<EnumGameStepType>(container->name).value();
  const bool isDone = std::ranges::count(MainGameScene::instance->curHouseCompleteStep, kind) > 0;
  // Work that is already done gets neither blades nor a paint plane here, unless the surface is
  // meant to stay.
  if (byCells && isDone && !surface.isLeftWhenDone) return;
  if (!byCells || GameConfig::instance->EnablePaintPlane) surface.paint();
  if (byCells) cellGrass_[kind] = surface.plant();
}

// Dividing by kPlaneSide turns the ground's size into a scale for the plane, and kUp keeps the
// height from becoming 0 when the ground size is flat.
void HouseGeneractor::SpawnPaintPlane(SceneObject* parent, const std::shared_ptr<Template>& plane,
                                      float posY) const {
  Place(Required(plane, "a paint plane"), parent, kUp * posY, levelConfig->groundSize / kPlaneSide + kUp);
}

CellGrass HouseGeneractor::SpwanNewGrass(SceneObject* stepCoreTs, bool isWall) const {
  return PlantSurface(stepCoreTs, grassTemplates, isWall, /*grows=*/false);
}

// Plants the full lawn at once and hides each blade, so that growing needs no new objects, only
// the activation of those in grassObjs.
CellGrass HouseGeneractor::SpwanNewAddGrass(SceneObject* stepCoreTs, bool isWall) const {
  CellGrass lawn = PlantSurface(stepCoreTs, grassGrowTemplates, isWall, /*grows=*/true);
  for (SceneObject* blade : lawn.parent->Children()) blade->SetActive(false);
  return lawn;
}

// Each tuft in the shrub has a grid of its own. Grids and planted blades are pushed together, so
// index i in judgeInteractionUseCells and in bushGrassObjs means the same tuft; keep the two in
// step.
CellGrass HouseGeneractor::SpwanBushGrass(SceneObject* stepCoreTs) const {
  CellGrass shrubs;
  SceneObject* parent = SceneObject::Create(kGrassParent, stepCoreTs);
  parent->SetPosition(kZero);
  shrubs.parent = parent;
  for (const auto* tufts : stepCoreTs->GetAllInChildren<engine::ShellGrass>()) {
    const auto grid =
        std::make_shared<JudgeInteractionUseCell>(tufts->Object(), kShrubCellSide, EPlaneModel::XZ);
    tufts->Object()->SetActive(false);
    Log(FormatText("Row {0}, Column {1}", grid->row(), grid->column()));
    shrubs.judgeInteractionUseCells.push_back(grid);
    shrubs.bushGrassObjs.push_back(Plant(*grid, grassTemplates, parent, kOnShrub));
  }
  return shrubs;
}
