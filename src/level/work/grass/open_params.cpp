#include "level/work/grass/open_params.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "framework/tessel/res.h"

std::shared_ptr<OpenParams_CutGrass> OpenParams_CutGrass::Cached() {
  return Res::Need<OpenParams_CutGrass>("Assets/Game/OpenParams/OpenParams_CutGrass.asset");
}

std::shared_ptr<OpenParams_NotGrass> OpenParams_NotGrass::Cached() {
  return Res::Need<OpenParams_NotGrass>("Assets/Game/OpenParams/OpenParams_NotGrass.asset");
}

void OpenParams_CutGrass::Describe(Type<OpenParams_CutGrass>& type) {
  type.Field("grassStackDropUpForce_land", &OpenParams_CutGrass::grassStackDropUpForce_land);
  type.Field("grassStackDropHorForce_land", &OpenParams_CutGrass::grassStackDropHorForce_land);
  type.Field("grassStackDropUpForce_wall", &OpenParams_CutGrass::grassStackDropUpForce_wall);
  type.Field("returnToPlayerSpd_wall", &OpenParams_CutGrass::returnToPlayerSpd_wall);
  type.Field("grassStackDropHorForce_wall", &OpenParams_CutGrass::grassStackDropHorForce_wall);
  type.Field("grassStackDropUpForce_bush", &OpenParams_CutGrass::grassStackDropUpForce_bush);
  type.Field("grassStackDropHorForce_bush", &OpenParams_CutGrass::grassStackDropHorForce_bush);
  type.Field("grassStackDropRandomRotationArea", &OpenParams_CutGrass::grassStackDropRandomRotationArea);
  type.Field("grassCutTimeInterval", &OpenParams_CutGrass::grassCutTimeInterval);
  type.Field("grassStackFlyAngleArea", &OpenParams_CutGrass::grassStackFlyAngleArea);
  type.Field("grassCutDistanceArea", &OpenParams_CutGrass::grassCutDistanceArea);
  type.Field("grassCutLandParticleSize", &OpenParams_CutGrass::grassCutLandParticleSize);
  type.Field("grassCutWallParticleSize", &OpenParams_CutGrass::grassCutWallParticleSize);
  type.Field("grassCutBushParticleSize", &OpenParams_CutGrass::grassCutBushParticleSize);
  type.Field("shovelGrassParticleSize", &OpenParams_CutGrass::shovelGrassParticleSize);
  type.Field("shovelGrassParticleSize_dog", &OpenParams_CutGrass::shovelGrassParticleSize_dog);
  type.Field("addGrassParticleSize", &OpenParams_CutGrass::addGrassParticleSize);
  type.Field("electricity_land", &OpenParams_CutGrass::electricity_land);
  type.Field("electricity_wall", &OpenParams_CutGrass::electricity_wall);
  type.Field("electricity_wall_friend", &OpenParams_CutGrass::electricity_wall_friend);
  type.Field("afterUseSkillBuffImmediatelyCut", &OpenParams_CutGrass::afterUseSkillBuffImmediatelyCut);
  type.Field("electricity_bush", &OpenParams_CutGrass::electricity_bush);
  type.Field("electricityConsume", &OpenParams_CutGrass::electricityConsume);
  type.Field("electricity_addGrassLand", &OpenParams_CutGrass::electricity_addGrassLand);
  type.Field("electricityConsume_addGrassLand", &OpenParams_CutGrass::electricityConsume_addGrassLand);
  type.Field("isOpenElectricityFunc_land", &OpenParams_CutGrass::isOpenElectricityFunc_land);
  type.Field("isOpenElectricityFunc_wall", &OpenParams_CutGrass::isOpenElectricityFunc_wall);
  type.Field("isOpenElectricityFunc_bush", &OpenParams_CutGrass::isOpenElectricityFunc_bush);
  type.Field("pickUpGrassStackDelaySec", &OpenParams_CutGrass::pickUpGrassStackDelaySec);
  type.Field("grassStackUpDistance", &OpenParams_CutGrass::grassStackUpDistance);
  type.Field("grassCheckBeforeWallSec", &OpenParams_CutGrass::grassCheckBeforeWallSec);
  type.Field("furnitureColliderSizeMultiply", &OpenParams_CutGrass::furnitureColliderSizeMultiply);
  type.Field("noGrassBlackTexture", &OpenParams_CutGrass::noGrassBlackTexture);
  type.Field("stopCanMaintainTime", &OpenParams_CutGrass::stopCanMaintainTime);
  type.Field("addGrassGetGoldPercentInterval", &OpenParams_CutGrass::addGrassGetGoldPercentInterval);
}
DESCRIBED(OpenParams_CutGrass);

void OpenParams_NotGrass::Describe(Type<OpenParams_NotGrass>& type) {
  type.Field("breakGround_affectTileNum", &OpenParams_NotGrass::breakGround_affectTileNum);
  type.Field("breakGround_delaySecCollectGarbage", &OpenParams_NotGrass::breakGround_delaySecCollectGarbage);
  type.Field("hitFurnitureRadius", &OpenParams_NotGrass::hitFurnitureRadius);
}
DESCRIBED(OpenParams_NotGrass);
