#pragma once

#include "level/work/grass/grass_step.h"

// Trimming shrubs. Each has a grid of its own, and is done in one round with the trimmer held to the side.
class Step_CutGrassBush : public GrassStep {
 public:
  static GrassWork Work();
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container);

  float PaintHeight() const { return paintHeight_; }
  void ClearCells(size_t shrub, std::span<const GridCell> cells);  // they have just been cut

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
  void SelfUpdate() override;
  void GameSuccess() override;

 private:
  void LayGrids();

  std::vector<Ref<SceneObject>> uncut_;  // what is wild of each shrub; empty on a device that builds by cells
  float paintHeight_ = 0;
};
