#include "level/plot/level_config.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/material.h"
#include "engine/graphics/texture.h"
#include "level/dinosaur_park/spec_level_config.h"

bool WallState::At(HouseSide side) const {
  const bool bySide[] = {front, back, left, right};
  return bySide[static_cast<int>(side)];
}

std::optional<float> LevelConfig::OtherDoorAt(HouseSide side) const {
  const size_t entry = static_cast<size_t>(side) - 1;
  if (entry >= hasOtherDoor.size() || !hasOtherDoor[entry]) return {};
  return otherDoorPos.at(entry);
}

void WallState::Describe(Type<WallState>& type) {
  type.Field("front", &WallState::front);
  type.Field("back", &WallState::back);
  type.Field("left", &WallState::left);
  type.Field("right", &WallState::right);
}
DESCRIBED(WallState);

void HouseData::Describe(Type<HouseData>& type) {
  type.Field("baseHouseIndex", &HouseData::baseHouseIndex);
  type.Field("houseSide", &HouseData::houseSide);
  type.Field("offset", &HouseData::offset);
  type.Field("doorOffset", &HouseData::doorOffset);
  type.Field("houseSize", &HouseData::houseSize);
  type.Field("wallWithDoor", &HouseData::wallWithDoor);
  type.Field("wallWithWindow", &HouseData::wallWithWindow);
}
DESCRIBED(HouseData);

void HouseConfig::Describe(Type<HouseConfig>& type) {
  type.Field("Door", &HouseConfig::Door);
  type.Field("Window", &HouseConfig::Window);
  type.Field("Wall", &HouseConfig::Wall);
  type.Field("planeMat", &HouseConfig::planeMat);
  type.Field("planeColor", &HouseConfig::planeColor);
  type.Field("polishTexture2D", &HouseConfig::polishTexture2D);
  type.Field("polishTexture2DColor", &HouseConfig::polishTexture2DColor);
  type.Field("oldFloorTilingType", &HouseConfig::oldFloorTilingType);
  type.Field("oldTileShapeTemplate", &HouseConfig::oldTileShapeTemplate);
  type.Field("oldTileMaterial", &HouseConfig::oldTileMaterial);
  type.Field("breakedTileShapeTemplate", &HouseConfig::breakedTileShapeTemplate);
  type.Field("breakedTileMaterial", &HouseConfig::breakedTileMaterial);
  type.Field("newFloorTilingType", &HouseConfig::newFloorTilingType);
  type.Field("newTileShapeTemplate", &HouseConfig::newTileShapeTemplate);
  type.Field("isRandomRotate", &HouseConfig::isRandomRotate);
  type.Field("newTileMaterial", &HouseConfig::newTileMaterial);
  type.Field("newPolishTileMaterial", &HouseConfig::newPolishTileMaterial);
  type.Field("newFurnitureTemplate", &HouseConfig::newFurnitureTemplate);
  type.Field("brokeFurnitureTemplate", &HouseConfig::brokeFurnitureTemplate);
  type.Field("garbageTemplates", &HouseConfig::garbageTemplates);
  type.Field("garbageTotalCount", &HouseConfig::garbageTotalCount);
  type.Field("cockroachTotalCount", &HouseConfig::cockroachTotalCount);
  type.Field("diamondTotalCount", &HouseConfig::diamondTotalCount);
}
DESCRIBED(HouseConfig);

void HouseOutsideConfig::Describe(Type<HouseOutsideConfig>& type) {
  type.Field("FenceStraight", &HouseOutsideConfig::FenceStraight);
  type.Field("FenceGate", &HouseOutsideConfig::FenceGate);
  type.Field("FencePost", &HouseOutsideConfig::FencePost);
  type.Field("fenceToHouseDistance", &HouseOutsideConfig::fenceToHouseDistance);
  type.Field("Footpath", &HouseOutsideConfig::Footpath);
  type.Field("footpathWidth", &HouseOutsideConfig::footpathWidth);
  type.Field("Grass", &HouseOutsideConfig::Grass);
  type.Field("grassWidth", &HouseOutsideConfig::grassWidth);
  type.Field("Road", &HouseOutsideConfig::Road);
  type.Field("ZebraCrossing", &HouseOutsideConfig::ZebraCrossing);
  type.Field("roadWidth", &HouseOutsideConfig::roadWidth);
}
DESCRIBED(HouseOutsideConfig);

void LevelData::Describe(Type<LevelData>& type) {
  type.Field("houseData", &LevelData::houseData);
  type.Field("houseConfig", &LevelData::houseConfig);
}
DESCRIBED(LevelData);

void LevelConfig::SavePosData::Describe(Type<SavePosData>& type) {
  type.Field("name", &SavePosData::name);
  type.Field("pos", &SavePosData::pos);
}
DESCRIBED(LevelConfig::SavePosData);

void LevelConfig::Describe(Type<LevelConfig>& type) {
  type.Field("levelDatas", &LevelConfig::levelDatas);
  type.Field("specLevelConfigData", &LevelConfig::specLevelConfigData);
  type.Field("collectGabageNum", &LevelConfig::collectGabageNum);
  type.Field("hasSwimmingPool", &LevelConfig::hasSwimmingPool);
  type.Field("SwimmingPoolTemplate", &LevelConfig::SwimmingPoolTemplate);
  type.Field("gardenTemplate", &LevelConfig::gardenTemplate);
  type.Field("houseOutsideConfig", &LevelConfig::houseOutsideConfig);
  type.Field("groundSize", &LevelConfig::groundSize);
  type.Field("doorPosX", &LevelConfig::doorPosX);
  type.Field("hasOtherDoor", &LevelConfig::hasOtherDoor);
  type.Field("otherDoorPos", &LevelConfig::otherDoorPos);
  type.Field("template_decorativeHouseObj", &LevelConfig::template_decorativeHouseObj);
  type.Field("houseMasterTemplate", &LevelConfig::houseMasterTemplate);
  type.Field("sleepDogTemplate", &LevelConfig::sleepDogTemplate);
  type.Field("template_cutGrassLandObj", &LevelConfig::template_cutGrassLandObj);
  type.Field("template_cutGrassLand_grassStack", &LevelConfig::template_cutGrassLand_grassStack);
  type.Field("template_cutGrassLand_paintPlane", &LevelConfig::template_cutGrassLand_paintPlane);
  type.Field("template_cutGrassWallObj", &LevelConfig::template_cutGrassWallObj);
  type.Field("template_cutGrassWall_grassStack", &LevelConfig::template_cutGrassWall_grassStack);
  type.Field("template_cutGrassBushObj", &LevelConfig::template_cutGrassBushObj);
  type.Field("template_cutGrassBush_grassStack", &LevelConfig::template_cutGrassBush_grassStack);
  type.Field("template_addGrassLandObj", &LevelConfig::template_addGrassLandObj);
  type.Field("template_addGrassLand_paintPlane", &LevelConfig::template_addGrassLand_paintPlane);
  type.Field("template_tilingObj", &LevelConfig::template_tilingObj);
  type.Field("template_tiling_grassInBoxObj", &LevelConfig::template_tiling_grassInBoxObj);
  type.Field("template_tiling_grassOnHandObj", &LevelConfig::template_tiling_grassOnHandObj);
  type.Field("template_putFurnitureObj", &LevelConfig::template_putFurnitureObj);
  type.Field("template_breakTileObj", &LevelConfig::template_breakTileObj);
  type.Field("template_turfingObj", &LevelConfig::template_turfingObj);
  type.Field("template_turfing_grassInBoxObj", &LevelConfig::template_turfing_grassInBoxObj);
  type.Field("template_turfing_grassOnHandObj", &LevelConfig::template_turfing_grassOnHandObj);
  type.Field("template_shovelGrassObj", &LevelConfig::template_shovelGrassObj);
  type.Field("template_grassRollObj", &LevelConfig::template_grassRollObj);
  type.Field("template_breakGroundObj", &LevelConfig::template_breakGroundObj);
  type.Field("mat_breakGroundObj", &LevelConfig::mat_breakGroundObj);
  type.Field("template_PolishGroundObj", &LevelConfig::template_PolishGroundObj);
  type.Field("template_PolishGroundRealObj", &LevelConfig::template_PolishGroundRealObj);
  type.Field("mat_PolishGroundDirty", &LevelConfig::mat_PolishGroundDirty);
  type.Field("polishMaskTexture2D", &LevelConfig::polishMaskTexture2D);
  type.Field("polishUVScaleValue", &LevelConfig::polishUVScaleValue);
  type.Field("template_GarbageBag", &LevelConfig::template_GarbageBag);
  type.Field("template_AbsorbGarbageObj", &LevelConfig::template_AbsorbGarbageObj);
  type.Field("list_template_garbageObj", &LevelConfig::list_template_garbageObj);
  type.Field("garbageAmount", &LevelConfig::garbageAmount);
  type.Field("template_swimmingPoolObj", &LevelConfig::template_swimmingPoolObj);
  type.Field("list_savePos_byNeedList", &LevelConfig::list_savePos_byNeedList);
}
DESCRIBED(LevelConfig);
