/*
 * Runs the build of a plot in a fixed order and publishes its results. Init has InitHouse clear
 * the old plot, read the layout and build houses, door markers, surroundings and garden; then
 * today's kind of work may fill the houses, and at last they are registered and the walkable
 * ground is laid. The steps share lists indexed by house, which ReadHouses sizes, so it must run
 * before any step that writes to them. Preview goes through InitHouse too, but skips the
 * registration and the nav mesh.
 */
#include "level/plot/house_generactor.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/graphics/primitives.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/scenery.h"
#include "engine/graphics/texture.h"
#include "engine/navigation/nav_surface.h"
#include "framework/vela/tools.h"
#include "level/main_game_scene.h"
#include "level/plot/calc.h"
#include "level/plot/level_config_data.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "level/plot/pieces.h"
#include "level/plot/src_environment.h"
#include "level/work/step_kinds.h"

using namespace construction;

namespace {

constexpr float kDoorBeyondGround = 1;
constexpr size_t kOtherDoors = 3;

// Gives the file name without folder and extension: "a/b/Wall.prefab" becomes "Wall". With no
// slash, rfind returns npos, and adding 1 wraps it to 0, so the whole address is searched. The
// result points into the asset's address and must not outlive it.
std::string_view NameOf(const std::shared_ptr<engine::Asset>& asset) {
  if (!asset) return {};
  const std::string_view file = std::string_view(asset->address).substr(asset->address.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

void LogHouse(size_t index, const std::shared_ptr<HouseConfig>& house) {
  std::string garbage;
  for (const auto& piece : house->garbageTemplates) garbage += Concat(NameOf(piece), ",");
  const Color dirt = house->polishTexture2DColor;
  Log(FormatText("房间 {0} 配置 --{1}\r\n", index, NameOf(house)),
      FormatText("铲地板 --地板铺设方式 {0} --地板材质 {1} --地板形状 {2}\r\n",
                 EnumName(house->oldFloorTilingType), NameOf(house->oldTileMaterial),
                 NameOf(house->oldTileShapeTemplate)),
      FormatText("铺地板 --地板铺设方式 {0} --地板材质 {1} --地板形状 {2}\r\n",
                 EnumName(house->newFloorTilingType), NameOf(house->newTileMaterial),
                 NameOf(house->newTileShapeTemplate)),
      FormatText("抛光 --地板材质 {0} --脏面贴图 {1} --脏面颜色 {2}\r\n",
                 NameOf(house->newPolishTileMaterial), NameOf(house->polishTexture2D),
                 Concat("(", dirt.r, ", ", dirt.g, ", ", dirt.b, ", ", dirt.a, ")")),
      FormatText("家具 --新家具摆放预制 {0} --砸家具 {1}\r\n", NameOf(house->newFurnitureTemplate),
                 NameOf(house->brokeFurnitureTemplate)),
      FormatText("吸垃圾 --垃圾预制 {0} --垃圾总数量 {1} --蟑螂总数量 {2}\r\n", garbage,
                 house->garbageTotalCount, house->cockroachTotalCount));
}

}  // namespace

void HouseGeneractor::Init() {
  isGenerateOldStep = false;
  InitHouse();
  const StepKind* today = StepKind::Find(MainGameScene::instance->stepType);
  // A kind of work without a fillHouse leaves the houses as InitHouse built them.
  if (today && today->fillHouse) {
    for (int i = 0; i < std::ssize(Houses); ++i) (this->*today->fillHouse)(i);
  }
  // Has to follow the filling, because it passes on what the lists hold at this moment. A parent
  // that fillHouse stored later would be missing from LevelConfigData.
  RegisterHouses();
  LayWalkableGround();
}

void HouseGeneractor::InitHouse() {
  DestroyHouses();
  GenerateParentRoot();
  houseOutsideConfig = Required(Required(levelConfig, "to be set")->houseOutsideConfig, "houseOutsideConfig");
  ReadHouses();
  GenerateHouse();
  InitDoorPosition();
  GenerateHouseOutside();
  GardenInit();
}

void HouseGeneractor::DestroyHouses() {
  // The old children must be gone at once, since the new plot is created below the same object in
  // the same call.
  Tools::ClearChildrenImmediate(Object());
  cellGrass_.clear();
  if (environment) environment->Clear();
  if (auto* scenery = Get<engine::Scenery>()) scenery->Refresh();
  InitPreview();
}

void HouseGeneractor::GenerateParentRoot() {
  houseParent = SceneObject::Create("房间_父节点", Object());
  fenceParent = SceneObject::Create("栅栏_父节点", Object());
  roadParent = SceneObject::Create("道路+斑马线_父节点", Object());
  grassParent = SceneObject::Create("草地_父节点", Object());
  airWallParent = SceneObject::Create("空气墙_父节点", Object());
  otherParent = SceneObject::Create("其他_父节点", Object());
}

void HouseGeneractor::ReadHouses() {
  if (levelConfig->groundSize == kZero) Error(LayoutLacks("groundSize"));
  const size_t count = levelConfig->levelDatas.size();
  // Assigning replaces the old entries as well as the size, so nothing from an earlier layout
  // remains after a rebuild.
  const auto renew = [count](auto&... lists) { (lists.assign(count, {}), ...); };
  renew(houseDatas, houseConfigs, wallThickness, doorWidth, windowWidth, wallWidth, Houses, housePlaneObjs);
  renew(cleanTileParentTrans, pullTileParentTrans, newFurnitureParentTrans, oldFurnitureParentTrans,
        garbageParentTrans, pullTileMats, floorDoorCenter, floorDoorSize);

  // Declared outside the loop so that a house without its own config takes over the one before it:
  // A, none, B gives A, A, B. The first house has nothing to take over and must bring one.
  std::shared_ptr<HouseConfig> config;
  for (size_t i = 0; i < count; ++i) {
    const LevelData& level = levelConfig->levelDatas[i];
    if (level.houseConfig) config = level.houseConfig;
    houseDatas[i] = level.houseData;
    if (level.houseData.houseSize == kZero) Error(LayoutLacks("houseData with a houseSize"));
    houseConfigs[i] = Required(config, "a houseConfig for its first house");
    LogHouse(i, config);

    // A wall piece lies along x, so its z is the thickness and its x the length that one piece
    // covers.
    const Vec3 wall = SizeOf(config->Wall, "Wall");
    wallThickness[i] = wall.z;
    wallWidth[i] = wall.x;
    windowWidth[i] = SizeOf(config->Window, "Window").x;
    doorWidth[i] = SizeOf(config->Door, "Door").x;
  }
}

void HouseGeneractor::InitDoorPosition() {
  doors.clear();
  // A ground 20 deep puts the main door's marker at z = -10 - 1 = -11. It has to be created before
  // the others to be first in `doors`.
  CreateDoorMarker("Door", {levelConfig->doorPosX, 0, -levelConfig->groundSize.z / 2 - kDoorBeyondGround});
  CreateOtherDoors();
}

void HouseGeneractor::CreateOtherDoors() {
  const size_t flags = levelConfig->hasOtherDoor.size();
  if (flags != 0 && flags != kOtherDoors) ThrowLayoutError("three entries in hasOtherDoor, or none");

  const Vec3 edge = levelConfig->groundSize / 2.f + kDoorBeyondGround;
  for (size_t k = 0; k < flags; ++k) {
    // Entry k belongs to side k + 1, as the first side is left out. The names keep k even if a
    // door is missing: with doors for entries 0 and 2 only, the markers are "Door0" and "Door2".
    const HouseSide side = kSides[k + 1];
    if (const std::optional<float> along = levelConfig->OtherDoorAt(side)) {
      // The first term moves the marker out past the edge, the second shifts it along that edge.
      // On the side towards positive x, a ground 30 wide and an offset of 4 give x = 16 and z = 4.
      CreateDoorMarker(Concat("Door", k),
                       Outward(side) * edge + (RunsAlongX(side) ? kRight : kForward) * *along);
    }
  }
}

void HouseGeneractor::CreateDoorMarker(std::string name, Vec3 position) {
  SceneObject* marker = engine::CreateCube(Object());
  marker->name = std::move(name);
  // A marker just holds a position, so the cube loses its collider, which would block the way, and
  // isn't drawn.
  DestroyNow(marker->Get<engine::BoxCollider>());
  marker->Need<engine::Renderer>()->SetEnabled(false);
  marker->SetPosition(position);
  doors.push_back(marker);
}

void HouseGeneractor::RegisterHouses() {
  const int count = static_cast<int>(Houses.size());
  // The houses are added in the order of their indices, so that houseId is also the index into the
  // builder's lists.
  LevelConfigData::Init(count);
  for (int i = 0; i < count; ++i) {
    LevelConfigData::Add({.houseId = i,
                          .houseConfig = houseConfigs[i],
                          .houseSize = houseDatas[i].houseSize,
                          .wallThickness = wallThickness[i],
                          .doorWidth = doorWidth[i],
                          .floorDoorCenter = floorDoorCenter[i],
                          .floorDoorSize = floorDoorSize[i],
                          .pullTileMat = pullTileMats[i],
                          .cleanTileParentTrans = cleanTileParentTrans[i],
                          .pullTileParentTrans = pullTileParentTrans[i],
                          .newFurnitureParentTrans = newFurnitureParentTrans[i],
                          .oldFurnitureParentTrans = oldFurnitureParentTrans[i],
                          .garbageParentTrans = garbageParentTrans[i]});
  }
}

// The plane takes over the slab's local scale unchanged, so neither may be below a scaled parent.
// Build comes last because the nav mesh has to be made from the plane in its new place.
void HouseGeneractor::LayWalkableGround() {
  navPlane->Object()->SetPosition(slab_->Position());
  navPlane->Object()->SetLocalScale(slab_->LocalScale());
  navPlane->Build();
}

void HouseGeneractor::Preview() {
  auto switches = std::tie(isShowOldTile, isShowGarbage, isShowPolish, isShowNewTile_Clean);
  // The type is spelled out to copy the values. With `auto` this would be another tuple of
  // references, and would read false once InitHouse has cleared the switches.
  const std::tuple<bool, bool, bool, bool> chosen = switches;  // InitHouse clears them
  InitHouse();
  // Writes through the references, back into the four members.
  switches = chosen;
  for (int i = 0; i < std::ssize(Houses); ++i) {
    if (isShowOldTile) PullBreakableTile(i);
    if (isShowGarbage) CreateGarbage(i);
  }
}

void HouseGeneractor::CalcArea() {
  // Without an `obj`, totalArea keeps its last value.
  if (obj) totalArea = Calc::CalcMeshTotalMesh(obj);
}

void HouseGeneractor::Describe(Type<HouseGeneractor>& type) {
  type.Fields<&HouseGeneractor::levelConfig, &HouseGeneractor::op_peripheralTriggerArea,
              &HouseGeneractor::template_peripheralTriggerObj, &HouseGeneractor::grassTemplates,
              &HouseGeneractor::grassGrowTemplates, &HouseGeneractor::garbagePhysicsMat,
              &HouseGeneractor::environment, &HouseGeneractor::navPlane, &HouseGeneractor::obj,
              &HouseGeneractor::isShowGarbage>();
}
DESCRIBED(HouseGeneractor);
