// The layout assets: what a level's plot is built from.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class Material;
class Texture;
}  // namespace engine
struct SpecLevelConfig;

// Front faces -z and has the main door; Left faces -x.
enum class HouseSide { Front, Back, Left, Right };
DESCRIBED_ENUM(HouseSide, Front, Back, Left, Right)

// Grid, diagonal, running bond, stepped, chevron (`Fishbone` in function names), herringbone.
enum class FloorTilingType { 平铺, 斜铺, 工字铺, 步步高铺, 鱼骨铺, 人字铺 };
DESCRIBED_ENUM(FloorTilingType, 平铺, 斜铺, 工字铺, 步步高铺, 鱼骨铺, 人字铺)

struct WallState {
  bool front = false, back = false, left = false, right = false;

  bool At(HouseSide side) const;

  static void Describe(Type<WallState>& type);
};

// The position and size of a house. The first is at the origin, the others adjoin an earlier one: their base.
struct HouseData {
  int baseHouseIndex = 0;
  HouseSide houseSide = HouseSide::Front;  // the base house's side that adjoins this one
  float offset = 0;                        // along `houseSide`
  float doorOffset = 0;
  Vec3 houseSize{};  // the floor's size
  WallState wallWithDoor, wallWithWindow;

  static void Describe(Type<HouseData>& type);
};

// What a house is made of.
struct HouseConfig : engine::Asset {
  // The meshes of these three determine their widths, and how thick the wall is. A door's last child, if any,
  // is its doorstep.
  std::shared_ptr<Template> Door, Window, Wall;
  std::shared_ptr<engine::Material> planeMat;
  Color planeColor{0.6431373f, 0.74509805f, 0.67058825f, 1};

  std::shared_ptr<engine::Texture> polishTexture2D;  // the dirt on the floor
  Color polishTexture2DColor;

  FloorTilingType oldFloorTilingType = FloorTilingType::平铺;
  std::shared_ptr<Template> oldTileShapeTemplate, breakedTileShapeTemplate;
  std::shared_ptr<engine::Material> oldTileMaterial, breakedTileMaterial;

  FloorTilingType newFloorTilingType = FloorTilingType::平铺;
  std::shared_ptr<Template> newTileShapeTemplate;  // square when its name contains "正方"
  bool isRandomRotate = false;
  std::shared_ptr<engine::Material> newTileMaterial, newPolishTileMaterial;  // dirty, clean

  std::shared_ptr<Template> newFurnitureTemplate, brokeFurnitureTemplate;

  std::vector<std::shared_ptr<Template>> garbageTemplates;
  int garbageTotalCount = 600;
  int cockroachTotalCount = 20;
  int diamondTotalCount = 10;

  static void Describe(Type<HouseConfig>& type);
};

// The surroundings of the plot.
struct HouseOutsideConfig : engine::Asset {
  std::shared_ptr<Template> FenceStraight;  // its pivot is at its +x end
  std::shared_ptr<Template> FenceGate, FencePost;
  float fenceToHouseDistance = 5;
  std::shared_ptr<Template> Footpath;
  float footpathWidth = 0;          // also the width of a gate
  std::shared_ptr<Template> Grass;  // 10 x 10 units
  float grassWidth = 0;             // the distance from the built area to the road
  std::shared_ptr<Template> Road;   // square; its pivot is the corner at +x and +z
  std::shared_ptr<Template> ZebraCrossing;
  float roadWidth = 0;

  static void Describe(Type<HouseOutsideConfig>& type);
};

struct LevelData {
  HouseData houseData;
  std::shared_ptr<HouseConfig> houseConfig;  // if null, the previous house's is used

  static void Describe(Type<LevelData>& type);
};

struct LevelConfig : engine::Asset {
  // The local position of a node below "GardenContainer". The name is its path read upwards:
  // "玩家出生点under割草_草坪_点位配置".
  struct SavePosData {
    std::string name;
    std::optional<Vec3> pos;

    void SetPos(Vec3 posValue) { pos = posValue; }

    static void Describe(Type<SavePosData>& type);
  };

  std::vector<LevelData> levelDatas;  // the houses one can walk into; a garden has none
  std::shared_ptr<SpecLevelConfig> specLevelConfigData;
  int collectGabageNum = 0;  // additional garbage cans in a dinosaur park
  bool hasSwimmingPool = false;
  std::shared_ptr<Template> SwimmingPoolTemplate, gardenTemplate;

  std::shared_ptr<HouseOutsideConfig> houseOutsideConfig;
  Vec3 groundSize{};  // the ground is centred on the origin
  float doorPosX = 0;
  std::vector<uint8_t> hasOtherDoor;  // 0 or 1 for back, left, right; or empty
  std::vector<float> otherDoorPos;    // each door's position along its edge

  std::shared_ptr<Template> template_decorativeHouseObj;  // includes all visible ground inside the roads
  std::shared_ptr<Template> houseMasterTemplate, sleepDogTemplate;

  // For each kind of work, its container ("...Obj") and the templates that it uses. A plot without the
  // container doesn't have that work.
  std::shared_ptr<Template> template_cutGrassLandObj, template_cutGrassLand_grassStack,
      template_cutGrassLand_paintPlane;
  std::shared_ptr<Template> template_cutGrassWallObj, template_cutGrassWall_grassStack;
  std::shared_ptr<Template> template_cutGrassBushObj, template_cutGrassBush_grassStack;
  std::shared_ptr<Template> template_addGrassLandObj, template_addGrassLand_paintPlane;
  std::shared_ptr<Template> template_tilingObj, template_tiling_grassInBoxObj, template_tiling_grassOnHandObj;
  std::shared_ptr<Template> template_putFurnitureObj;
  std::shared_ptr<Template> template_breakTileObj;
  std::shared_ptr<Template> template_turfingObj, template_turfing_grassInBoxObj,
      template_turfing_grassOnHandObj;
  std::shared_ptr<Template> template_shovelGrassObj, template_grassRollObj;
  std::shared_ptr<Template> template_breakGroundObj;
  std::shared_ptr<engine::Material> mat_breakGroundObj;
  std::shared_ptr<Template> template_PolishGroundObj, template_PolishGroundRealObj;
  std::shared_ptr<engine::Material> mat_PolishGroundDirty;
  std::shared_ptr<engine::Texture> polishMaskTexture2D;
  int polishUVScaleValue = 0;
  std::shared_ptr<Template> template_GarbageBag, template_AbsorbGarbageObj;
  std::vector<std::shared_ptr<Template>> list_template_garbageObj;
  int garbageAmount = 0;  // not used: the level table sets the amount
  std::shared_ptr<Template> template_swimmingPoolObj;

  std::vector<SavePosData> list_savePos_byNeedList;

  // Where the back, left or right edge has another door; empty if it has none.
  std::optional<float> OtherDoorAt(HouseSide side) const;

  static void Describe(Type<LevelConfig>& type);
};
