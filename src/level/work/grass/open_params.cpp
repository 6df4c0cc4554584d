/*
 * Fetches the two sets of tuning values from assets at fixed paths and lists the fields that
 * belong to each. The numbers themselves are in the assets; the zeros and falses in the header are
 * only starting values. GrassTool::Bind calls Cached, so a tool can be bound only after the
 * level's files are loaded.
 */
#include "level/work/grass/open_params.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "framework/tessel/res.h"

std::shared_ptr<OpenParams_CutGrass> OpenParams_CutGrass::Cached() {
  // The path and the type both have to fit the asset, so moving or renaming it needs the same
  // change here.
  return Res::Need<OpenParams_CutGrass>("Assets/Game/OpenParams/OpenParams_CutGrass.asset");
}

std::shared_ptr<OpenParams_NotGrass> OpenParams_NotGrass::Cached() {
  return Res::Need<OpenParams_NotGrass>("Assets/Game/OpenParams/OpenParams_NotGrass.asset");
}

void OpenParams_CutGrass::Describe(Type<OpenParams_CutGrass>& type) {
  // Names every field of the struct through a member pointer. Renaming a field therefore stops
  // this from compiling until the entry is changed too, but a new field is not picked up by itself
  // and has to be added by hand.
  type.Fields<
      &OpenParams_CutGrass::grassStackDropUpForce_land, &OpenParams_CutGrass::grassStackDropHorForce_land,
      &OpenParams_CutGrass::grassStackDropUpForce_wall, &OpenParams_CutGrass::returnToPlayerSpd_wall,
      &OpenParams_CutGrass::grassStackDropHorForce_wall, &OpenParams_CutGrass::grassStackDropUpForce_bush,
      &OpenParams_CutGrass::grassStackDropHorForce_bush,
      &OpenParams_CutGrass::grassStackDropRandomRotationArea, &OpenParams_CutGrass::grassCutTimeInterval,
      &OpenParams_CutGrass::grassStackFlyAngleArea, &OpenParams_CutGrass::grassCutDistanceArea,
      &OpenParams_CutGrass::grassCutLandParticleSize, &OpenParams_CutGrass::grassCutWallParticleSize,
      &OpenParams_CutGrass::grassCutBushParticleSize, &OpenParams_CutGrass::shovelGrassParticleSize,
      &OpenParams_CutGrass::shovelGrassParticleSize_dog, &OpenParams_CutGrass::addGrassParticleSize,
      &OpenParams_CutGrass::electricity_land, &OpenParams_CutGrass::electricity_wall,
      &OpenParams_CutGrass::electricity_wall_friend, &OpenParams_CutGrass::afterUseSkillBuffImmediatelyCut,
      &OpenParams_CutGrass::electricity_bush, &OpenParams_CutGrass::electricityConsume,
      &OpenParams_CutGrass::electricity_addGrassLand, &OpenParams_CutGrass::electricityConsume_addGrassLand,
      &OpenParams_CutGrass::isOpenElectricityFunc_land, &OpenParams_CutGrass::isOpenElectricityFunc_wall,
      &OpenParams_CutGrass::isOpenElectricityFunc_bush, &OpenParams_CutGrass::pickUpGrassStackDelaySec,
      &OpenParams_CutGrass::grassStackUpDistance, &OpenParams_CutGrass::grassCheckBeforeWallSec,
      &OpenParams_CutGrass::furnitureColliderSizeMultiply, &OpenParams_CutGrass::noGrassBlackTexture,
      &OpenParams_CutGrass::stopCanMaintainTime, &OpenParams_CutGrass::addGrassGetGoldPercentInterval>();
}
DESCRIBED(OpenParams_CutGrass);

void OpenParams_NotGrass::Describe(Type<OpenParams_NotGrass>& type) {
  // The same rule holds here: a new field needs its own entry.
  type.Fields<&OpenParams_NotGrass::breakGround_affectTileNum,
              &OpenParams_NotGrass::breakGround_delaySecCollectGarbage,
              &OpenParams_NotGrass::hitFurnitureRadius>();
}
DESCRIBED(OpenParams_NotGrass);
