#pragma once

#include <array>

#include "level/plot/level_config.h"

struct LevelHouseData {
  int houseId = 0;
  std::shared_ptr<HouseConfig> houseConfig;
  Vec3 houseSize{};
  float wallThickness = 0;
  float doorWidth = 0;
  std::array<int, 2> cell{};  // number of grid cells along the floor's width and depth
  float bumpNoiseScale = 0;
  Vec3 floorDoorCenter{}, floorDoorSize{};  // of a doorway that ResetOverlapWall made; no level calls it
  std::shared_ptr<engine::Material> pullTileMat;
  Ref<SceneObject> cleanTileParentTrans, pullTileParentTrans;
  Ref<SceneObject> newFurnitureParentTrans, oldFurnitureParentTrans, garbageParentTrans;
};

// Data on the houses of the level being played, recorded when the level was built.
class LevelConfigData {
 public:
  static inline PerRun<std::vector<LevelHouseData>> levelDataArray;  // indexed by house id
  static inline PerRun<int> diamondTotalCount;

  static void Init(int length);
  static void Add(LevelHouseData data);  // works out `cell` and `bumpNoiseScale`
  static int houseCount() { return static_cast<int>(levelDataArray->size()); }
  static int DiamondTotalCount() { return diamondTotalCount; }
};
