#pragma once

#include "level/work/grass/grass_step.h"

// Mowing the lawn. Everybody but the dogs pushes a mower.
class Step_CutGrassLand : public GrassStep {
 public:
  static GrassWork Work();

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitRole(Src_BaseRoleControl* role) override;
};
