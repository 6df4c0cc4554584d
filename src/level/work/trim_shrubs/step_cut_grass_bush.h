#pragma once

#include "level/work/grass/grass_step.h"

// Trimming shrubs. Each shrub has its own grid, and is trimmed in one walk around it with the tool held to
// the side.
class Step_CutGrassBush : public GrassStep {
 public:
  static GrassWork Work();
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container);

  float PaintHeight() const { return paintHeight_; }
  void ClearCells(size_t shrub, std::span<const GridCell> cells);  // shows these cells as cut

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  void SelfUpdate() override;
  void GameSuccess() override;

 private:
  void LayGrids();

  std::vector<Ref<SceneObject>> uncut_;  // untrimmed leaves, by shrub; empty if CellGrass replaces them
  float paintHeight_ = 0;
};
