#pragma once

#include <array>

#include "engine/physics/collider.h"
#include "level/plot/cell_grass.h"
#include "level/plot/level_config.h"
#include "state/tables/enums.h"

namespace engine {
class NavSurface;
}
struct OpenParams_PeripheralTriggerArea;
class Src_Environment;
class Src_SwimmingPoolObj;

// Builds a level's plot below its own object from a layout: houses, fence, roads, invisible walls, and the
// garden with a container and a set of points for each kind of work. Set `levelConfig`, then call Init.
class HouseGeneractor : public Component {
 public:
  std::shared_ptr<LevelConfig> levelConfig;

  // From the scene

  std::shared_ptr<OpenParams_PeripheralTriggerArea> op_peripheralTriggerArea;
  std::shared_ptr<Template> template_peripheralTriggerObj;  // trigger areas, copied for each kind of work
  std::vector<std::shared_ptr<Template>> grassTemplates, grassGrowTemplates;
  engine::PhysicsMaterial garbagePhysicsMat;
  Ref<Src_Environment> environment;
  // Needs a box with sides of 1, which Init fits to the ground. It mustn't be a child of the builder, which
  // destroys its children.
  Ref<engine::NavSurface> navPlane;
  Ref<SceneObject> obj;  // an irregular ground, whose area CalcArea measures

  // For Preview

  bool isShowOldTile = false, isShowGarbage = false, isShowPolish = false, isShowNewTile_Clean = false;
  bool isGenerateOldStep = false;  // if set, new tiles are laid without physics

  // The results of the build. The lists have an entry for each house.

  std::vector<HouseData> houseDatas;
  std::vector<std::shared_ptr<HouseConfig>> houseConfigs;
  std::vector<float> wallThickness, doorWidth, windowWidth, wallWidth;
  std::vector<Ref<SceneObject>> Houses, housePlaneObjs;
  std::vector<Ref<SceneObject>> cleanTileParentTrans, pullTileParentTrans, newFurnitureParentTrans,
      oldFurnitureParentTrans, garbageParentTrans;
  std::vector<std::shared_ptr<engine::Material>> pullTileMats;
  std::vector<Vec3> floorDoorCenter, floorDoorSize;

  std::shared_ptr<HouseOutsideConfig> houseOutsideConfig;
  Ref<SceneObject> houseParent, fenceParent, roadParent, grassParent, airWallParent, otherParent;
  std::vector<Ref<SceneObject>> doors;  // markers; the first is the main door
  Vec3 houseLocalCenterPos{};           // centre of the bounds of ground, houses and pool, at height 0
  Ref<Src_SwimmingPoolObj> swimmingPool;
  Bounds swimmingPoolBounds;
  std::array<float, 4> fenceLeftLength{}, fenceRightLength{};  // beside each gate, indexed by HouseSide
  Ref<SceneObject> footpath;
  float totalArea = 0;  // the area of `obj`

  // Builds the whole plot, and fills LevelConfigData and the nav mesh. Throws if the layout lacks something.
  void Init();
  void InitHouse();
  void DestroyHouses();
  void GenerateParentRoot();

  // For particular kinds of work; see also StepKind::furnish and fillHouse

  struct GrassSurface {
    std::function<void()> paint;       // spawns the plane to paint on
    std::function<CellGrass()> plant;  // for devices that can't draw tufts, see cell_grass.h
    bool isLeftWhenDone = false;       // whether grass remains once the work is done
  };
  void CreateGrassSurface(SceneObject* container, const GrassSurface& surface);
  void SpawnPaintPlane(SceneObject* parent, const std::shared_ptr<Template>& plane, float posY) const;
  CellGrass SpwanNewGrass(SceneObject* stepCoreTs, bool isWall) const;
  CellGrass SpwanNewAddGrass(SceneObject* stepCoreTs, bool isWall) const;
  CellGrass SpwanBushGrass(SceneObject* stepCoreTs) const;
  void CreateGarbage_New(SceneObject* containerTs, int amount);

  // Null if the device can draw tufts, or if this kind of work has no grass.
  const CellGrass* CellGrassOf(EnumGameStepType kind) const;

  // The first call lays a house's new tiles; later ones only make them dirty or clean, as the day requires.
  // With `isCreateRT` the dirt is on a plane above them, so they are clean even on the day of polishing.
  void PullTile(int houseIndex, bool isCreateRT);
  // Turns each child, a model, into a slot "家具_k". The slot's children are "家具" with the model, the
  // hint "家具位置提示" and the receiver "放家具触发器接收器". The hint's template must be loaded.
  void SetBoxColliderAndNavObsNew(SceneObject* nodeParent, float sizeMultiply) const;
  void SetBoxColliderAndNavObsBroke(SceneObject* nodeParent) const;
  void PullBreakableTile(int houseIndex);
  void CreateNewFurnitureParentTrans(int houseIndex);
  void CreateOldFurnitureParentTrans(int houseIndex);
  // Fills the doorway with a threshold if `isShowDoorPlane` is set, else with a piece of the floor.
  void SetDoorPlane(int houseIndex, bool isShowDoorPlane);

  // For making layouts

  void Preview();
  void InitPreview() { isShowOldTile = isShowGarbage = isShowPolish = isShowNewTile_Clean = false; }
  void CreateGarbage(int houseIndex);
  void ResetOverlapWall();  // opens the walls between neighbouring houses
  void GenerateFootpathFromDoorToRoad(const Bounds& bounds);
  // `size` is the scale of each piece.
  SceneObject* GenerateZebraCrossing(Vec3 pos, Vec3 eulerAngles, Vec3 size, std::string name);
  void SavePosByNeedList();  // writes the garden's current positions into the layout
  void CalcArea();

  static void Describe(Type<HouseGeneractor>& type);

 private:
  // house_generactor.cpp
  void ReadHouses();
  void InitDoorPosition();
  void CreateOtherDoors();
  void CreateDoorMarker(std::string name, Vec3 position);
  void RegisterHouses();
  void LayWalkableGround();

  // house_generactor_walls.cpp
  void GenerateHouse();
  Vec3 PlaceOfHouse(int house) const;
  void GenerateWall(int house, bool withDoor, bool withWindow, HouseSide side);
  void LayWallPieces(SceneObject* root, int house, float length, float openings) const;
  void CreateResetWall(int house, HouseSide side, float from, float to, int number);

  // house_generactor_outside.cpp
  void GenerateHouseOutside();
  void GenerateSwimmingPool(Bounds& bounds);  // extends `bounds` by the pool
  void GenerateFences(const Bounds& bounds);
  void GenerateFence(float totalWidth, float offset, HouseSide side);
  void GenerateRoadAndZebraCrossing(const Bounds& bounds);
  void GenerateRoad(Vec3 pos, Vec3 eulerAngles, Vec3 size, std::string name);  // `size` is a scale
  void GenerateGrass(const Bounds& bounds);
  void GenerateAirWall(const Bounds& bounds);
  SceneObject* InsitiantAirWall(std::string name, Vec3 pos, Vec3 scale);

  // house_generactor_garden.cpp
  void GardenInit();
  void CreatePointSet(const std::string& containerName);

  // house_generactor_garbage.cpp
  void DropPiece(const std::shared_ptr<Template>& kind, SceneObject* parent, Vec3 position, int number,
                 bool isAnimal) const;
  void AddPhysics(SceneObject* piece, bool isAnimal) const;

  Ref<SceneObject> slab_, gardenContainer_;
  OrderedMap<EnumGameStepType, CellGrass> cellGrass_;
};
