/*
 * Sets up the mowing of a lawn: it lays the grids, gives the mower's tuning to the cutting plugin,
 * starts the base step and its arrow routine, and equips the workers.
 */
#include "level/work/mow_lawn/step_cut_grass_land.h"

#include "level/roles/role_tools_data.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/open_params.h"
#include "level/work/mow_lawn/src_role_cut_grass_land.h"

// Static, so the tuning can be read without a running step.
GrassWork Step_CutGrassLand::Work() {
  const OpenParams_CutGrass& tuning = *OpenParams_CutGrass::Cached();
  return {.toolSize = tuning.grassCutLandParticleSize,
          .charge = tuning.electricity_land,
          .use = tuning.electricityConsume,
          .drains = tuning.isOpenElectricityFunc_land,
          .dropsStacks = true,
          .pushAside = tuning.grassStackDropHorForce_land,
          .pushUp = tuning.grassStackDropUpForce_land};
}

void Step_CutGrassLand::Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) {
  LayLawnGrids(LawnPieces::All);
  InitCutPlugin(Work());
  GrassStep::Init(node, thePlayer);
  CountItemsBy("mowing_lawn_drop_percent");
  StartRoutine(IEnum_CheckArrowCommon_Cell());
  InitCompanions();
}

void Step_CutGrassLand::InitRole(Src_BaseRoleControl* role) {
  // The carrier and the trigger go to dogs as well; only the mower is withheld from them.
  AddStackCarrier(role);
  role->roleToolsField->sphereTriggerTrans->SetActive(true);
  if (role->relationship != ERelationship::Dog) role->Add<Src_RoleCutGrassLand>()->Init(this, role);
}
