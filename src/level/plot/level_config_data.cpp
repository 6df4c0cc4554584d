/*
 * Stores each house's record under its id and derives the grid and bump scale from the floor size.
 * Init must size the array before Add is called.
 */
#include "level/plot/level_config_data.h"

namespace {
constexpr float kFullGridSide = 10;  // a shorter side gets fewer cells
constexpr float kMaxCells = 60;
constexpr float kLargestBumpScale = 12;

// A side of 5 gets 30 cells; from 10 upwards it stays at 60.
int CellsAlong(float side) { return ToInt(std::min(side / kFullGridSide, 1.f) * kMaxCells); }
}  // namespace

void LevelConfigData::Init(int length) {
  levelDataArray->assign(length, {});
  diamondTotalCount = 0;
}

void LevelConfigData::Add(LevelHouseData data) {
  // Throws for an id outside the length given to Init.
  LevelHouseData& house = levelDataArray->at(data.houseId);
  house = std::move(data);
  *diamondTotalCount += house.houseConfig->diamondTotalCount;
  house.cell = {CellsAlong(house.houseSize.x), CellsAlong(house.houseSize.z)};
  house.bumpNoiseScale = std::min({house.houseSize.x, house.houseSize.z, kLargestBumpScale});
  Log("cell = ", house.cell[0], ", ", house.cell[1]);
}
