/*
 * Lists the members of each layout struct for the description system and answers two lookups by
 * house side. Each Describe passes member pointers to the Type object it is given, and the
 * DESCRIBED line below it names the same struct. The structs nest: LevelConfig holds LevelData
 * entries, these hold a HouseData and a shared HouseConfig, and HouseData holds two WallStates.
 * Every data member is listed at present, so a new one has to be added to its list as well to be
 * described like the rest. Both lookups turn a HouseSide into an index and so depend on the order
 * of that enum.
 */
#include "level/plot/level_config.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/material.h"
#include "engine/graphics/texture.h"
#include "level/dinosaur_park/spec_level_config.h"

// The array must follow the order of HouseSide. The side has to be one of the four, as it is used
// as an index without a check.
bool WallState::At(HouseSide side) const {
  const bool bySide[] = {front, back, left, right};
  return bySide[static_cast<int>(side)];
}

// Looks the side up in two parallel lists that start at Back, because the front has the main door
// instead. With flags {0, 1, 0} and positions {0, 3, 0}, Left gives 3 while Back and Right give
// nothing.
std::optional<float> LevelConfig::OtherDoorAt(HouseSide side) const {
  // Back, Left and Right become 0, 1 and 2. Front wraps around to the largest size_t, so the size
  // check below rejects it without a case of its own.
  const size_t entry = static_cast<size_t>(side) - 1;
  if (entry >= hasOtherDoor.size() || !hasOtherDoor[entry]) return {};
  // Throws if a door is flagged but the list of positions is too short to include it.
  return otherDoorPos.at(entry);
}

void WallState::Describe(Type<WallState>& type) {
  type.Fields<&WallState::front, &WallState::back, &WallState::left, &WallState::right>();
}
DESCRIBED(WallState);

// The two wall states are structs with a description of their own, so their flags aren't repeated
// here.
void HouseData::Describe(Type<HouseData>& type) {
  type.Fields<&HouseData::baseHouseIndex, &HouseData::houseSide, &HouseData::offset, &HouseData::doorOffset,
              &HouseData::houseSize, &HouseData::wallWithDoor, &HouseData::wallWithWindow>();
}
DESCRIBED(HouseData);

void HouseConfig::Describe(Type<HouseConfig>& type) {
  type.Fields<
      &HouseConfig::Door, &HouseConfig::Window, &HouseConfig::Wall, &HouseConfig::planeMat,
      &HouseConfig::planeColor, &HouseConfig::polishTexture2D, &HouseConfig::polishTexture2DColor,
      &HouseConfig::oldFloorTilingType, &HouseConfig::oldTileShapeTemplate, &HouseConfig::oldTileMaterial,
      &HouseConfig::breakedTileShapeTemplate, &HouseConfig::breakedTileMaterial,
      &HouseConfig::newFloorTilingType, &HouseConfig::newTileShapeTemplate, &HouseConfig::isRandomRotate,
      &HouseConfig::newTileMaterial, &HouseConfig::newPolishTileMaterial, &HouseConfig::newFurnitureTemplate,
      &HouseConfig::brokeFurnitureTemplate, &HouseConfig::garbageTemplates, &HouseConfig::garbageTotalCount,
      &HouseConfig::cockroachTotalCount, &HouseConfig::diamondTotalCount>();
}
DESCRIBED(HouseConfig);

void HouseOutsideConfig::Describe(Type<HouseOutsideConfig>& type) {
  type.Fields<&HouseOutsideConfig::FenceStraight, &HouseOutsideConfig::FenceGate,
              &HouseOutsideConfig::FencePost, &HouseOutsideConfig::fenceToHouseDistance,
              &HouseOutsideConfig::Footpath, &HouseOutsideConfig::footpathWidth, &HouseOutsideConfig::Grass,
              &HouseOutsideConfig::grassWidth, &HouseOutsideConfig::Road, &HouseOutsideConfig::ZebraCrossing,
              &HouseOutsideConfig::roadWidth>();
}
DESCRIBED(HouseOutsideConfig);

// A null houseConfig is a valid value here, as it stands for the previous house's.
void LevelData::Describe(Type<LevelData>& type) {
  type.Fields<&LevelData::houseData, &LevelData::houseConfig>();
}
DESCRIBED(LevelData);

// The position is optional, so an entry without one can be told from a point at zero;
// ApplySavedPositions reports the former.
void LevelConfig::SavePosData::Describe(Type<SavePosData>& type) {
  type.Fields<&SavePosData::name, &SavePosData::pos>();
}
DESCRIBED(LevelConfig::SavePosData);

// The flags and positions of the other doors are separate lists here, and OtherDoorAt relies on
// their entries matching by index.
void LevelConfig::Describe(Type<LevelConfig>& type) {
  type.Fields<&LevelConfig::levelDatas, &LevelConfig::specLevelConfigData, &LevelConfig::collectGabageNum,
              &LevelConfig::hasSwimmingPool, &LevelConfig::SwimmingPoolTemplate, &LevelConfig::gardenTemplate,
              &LevelConfig::houseOutsideConfig, &LevelConfig::groundSize, &LevelConfig::doorPosX,
              &LevelConfig::hasOtherDoor, &LevelConfig::otherDoorPos,
              &LevelConfig::template_decorativeHouseObj, &LevelConfig::houseMasterTemplate,
              &LevelConfig::sleepDogTemplate, &LevelConfig::template_cutGrassLandObj,
              &LevelConfig::template_cutGrassLand_grassStack, &LevelConfig::template_cutGrassLand_paintPlane,
              &LevelConfig::template_cutGrassWallObj, &LevelConfig::template_cutGrassWall_grassStack,
              &LevelConfig::template_cutGrassBushObj, &LevelConfig::template_cutGrassBush_grassStack,
              &LevelConfig::template_addGrassLandObj, &LevelConfig::template_addGrassLand_paintPlane,
              &LevelConfig::template_tilingObj, &LevelConfig::template_tiling_grassInBoxObj,
              &LevelConfig::template_tiling_grassOnHandObj, &LevelConfig::template_putFurnitureObj,
              &LevelConfig::template_breakTileObj, &LevelConfig::template_turfingObj,
              &LevelConfig::template_turfing_grassInBoxObj, &LevelConfig::template_turfing_grassOnHandObj,
              &LevelConfig::template_shovelGrassObj, &LevelConfig::template_grassRollObj,
              &LevelConfig::template_breakGroundObj, &LevelConfig::mat_breakGroundObj,
              &LevelConfig::template_PolishGroundObj, &LevelConfig::template_PolishGroundRealObj,
              &LevelConfig::mat_PolishGroundDirty, &LevelConfig::polishMaskTexture2D,
              &LevelConfig::polishUVScaleValue, &LevelConfig::template_GarbageBag,
              &LevelConfig::template_AbsorbGarbageObj, &LevelConfig::list_template_garbageObj,
              &LevelConfig::garbageAmount, &LevelConfig::template_swimmingPoolObj,
              &LevelConfig::list_savePos_byNeedList>();
}
DESCRIBED(LevelConfig);
