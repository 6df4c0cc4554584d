// The garden: a container for each kind of work that the layout has, and a set of points for each container.

#include "engine/assets/template.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/painting/paintable.h"
#include "level/main_game_scene.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "level/plot/pieces.h"
#include "level/plot/saved_positions.h"
#include "level/plot/src_level_node.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "state/tables/tables.h"

using namespace construction;
using enum EnumGameStepType;

namespace {

constexpr float kPlatformAboveShrub = 0.5f;
constexpr float kLayerGap = 0.001f;  // between floors that lie on each other

struct ContainerKind {
  EnumGameStepType kind;
  std::shared_ptr<Template> LevelConfig::* source;
};

constexpr ContainerKind kContainers[] = {
    {割草_草坪, &LevelConfig::template_cutGrassLandObj}, {割草_草墙, &LevelConfig::template_cutGrassWallObj},
    {割草_灌木, &LevelConfig::template_cutGrassBushObj}, {长草_草坪, &LevelConfig::template_addGrassLandObj},
    {铺地板, &LevelConfig::template_tilingObj},          {放家具, &LevelConfig::template_putFurnitureObj},
    {清洁泳池, &LevelConfig::template_swimmingPoolObj},  {铲地板, &LevelConfig::template_breakTileObj},
    {铺草皮, &LevelConfig::template_turfingObj},         {铲草皮, &LevelConfig::template_shovelGrassObj},
    {吸垃圾, &LevelConfig::template_AbsorbGarbageObj},   {抛光, &LevelConfig::template_PolishGroundObj},
    {破碎地面, &LevelConfig::template_breakGroundObj},
};

// Grass is measured and garbage dropped where they will stand, before all the rest is moved.
void MoveToSavedPosition(SceneObject* container, const LevelConfig& layout) {
  for (const LevelConfig::SavePosData& entry : layout.list_savePos_byNeedList) {
    if (entry.name == container->name) container->SetPosition(entry.pos);
  }
}

// A floor of several patterns is authored as a grid for each, and worked on as one list of pieces.
void DissolveGrids(SceneObject* floor) {
  if (!floor) return;
  for (SceneObject* grid : std::vector(floor->Children())) {
    if (grid->Get<engine::Renderer>() || grid->ChildCount() == 0) continue;
    while (SceneObject* piece = grid->Child(0)) piece->SetParent(floor);
    DestroyNow(grid);
  }
}

void FitShrubPlatforms(SceneObject* container) {
  SceneObject* pattern = Required(container->FindChild("BallPlatform"), "a BallPlatform with its shrubs");
  for (const SceneObject* shrub : Required(container->Child(1), "a group of shrubs")->Children()) {
    const Vec3 size = RendererOf(shrub, "each shrub")->WorldBounds().Size();
    const Ref<SceneObject> platform =
        Copy(pattern, container, shrub->Position() + kUp * (size.y / 2 + kPlatformAboveShrub));
    platform->SetLocalScale(kOne);
    const Vec3 scale = Vec3(size.x, size.z, 1) / platform->WorldScale();  // it is an upright sheet, laid flat
    platform->SetLocalScale(scale);
    RendererOf(platform, "BallPlatform")
        ->OwnMaterial()
        ->SetTextureScale("_MainTex", Vec2(scale / pattern->LocalScale()));
  }
  DestroyNow(pattern);

  MakeBoxesObstacles(container);
  for (auto* obstacle : container->GetAllInChildren<engine::NavObstacle>()) obstacle->SetCentre(kZero);
}

void FitPolishToMesh(Src_LevelNode& room, const engine::SharedMesh& mesh, Vec3 floor, Vec3 groundSize) {
  room.Object()->SetLocalScale(kOne);
  room.groundBurnishingObj->SetLocalScale({groundSize.x / kPlaneSide, 1, groundSize.z / kPlaneSide});
  room.groundBurnishingObj->SetPosition(floor + kUp * (mesh->LocalBounds().Centre().y + kLayerGap));
  room.groundBurnishingMask->SetActive(true);
  RendererOf(room.Plane_PaintDirtyFloor, "the dirty floor")->SetMesh(mesh);
  room.Plane_PaintDirtyFloor->GetOrAdd<engine::MeshCollider>()->SetMesh(mesh);
  room.Plane_PaintDirtyFloor->SetPosition(floor + kUp * (2 * kLayerGap));
  room.Plane_TempPaintCleanFloor->GetOrAdd<engine::MeshCollider>()->SetMesh(mesh);
}

void FitPolishToBox(Src_LevelNode& room, const Bounds& floor) {
  const Vec3 top = Flat(floor.Centre()) + kUp * floor.max.y;
  room.groundBurnishingObj->SetPosition(top + kUp * kLayerGap);
  room.groundBurnishingObj->SetLocalScale(floor.Size() / kPlaneSide);
  room.Plane_PaintDirtyFloor->SetPosition(top + kUp * (2 * kLayerGap));
  room.Plane_PaintDirtyFloor->SetLocalScale(Flat(floor.Size()) / kPlaneSide + kUp);
}

}  // namespace

void HouseGeneractor::GardenInit() {
  gardenContainer_ = SceneObject::Create(garden::kContainer, Object());
  Copy(Required(levelConfig->template_decorativeHouseObj, "template_decorativeHouseObj"), gardenContainer_)
      ->name = garden::kDecorativeHouse;

  std::vector<std::string> containers;
  for (const auto& [kind, source] : kContainers) {
    SceneObject* container = Copy((*levelConfig).*source, gardenContainer_);
    if (!container) continue;
    container->name = containers.emplace_back(EnumName(kind));
    FurnishContainer(kind, container);
  }
  // These work on the house itself, but need their points like any other.
  if (const EnumGameStepType today = MainGameScene::instance->stepType;
      today == 倒水泥 || today == 砸家具 || (today == 放家具 && !Houses.empty())) {
    SceneObject::Create(containers.emplace_back(EnumName(today)), gardenContainer_);
  }

  for (const std::string& name : containers) CreatePointSet(name);
  ApplySavedPositions(gardenContainer_, levelConfig->list_savePos_byNeedList);
  if (doors[0]->Get<engine::NavObstacle>()) Log("balabala");
  CalcArea();
}

void HouseGeneractor::FurnishContainer(EnumGameStepType kind, SceneObject* container) {
  switch (kind) {
    case 割草_草墙:
    case 割草_灌木:
    case 割草_草坪:
    case 长草_草坪:
    case 铲草皮:
      MoveToSavedPosition(container, *levelConfig);  // now, as a grid stays where it was laid
      if (kind == 割草_灌木) FitShrubPlatforms(container);
      return CreateGrassSurface(kind, container);
    case 吸垃圾:
      MoveToSavedPosition(container, *levelConfig);  // elsewhere its floor may overhang the ground
      return CreateGarbage_New(container,
                               NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).level_drop);
    case 铺地板:
      return DissolveGrids(container->Child(0));
    case 破碎地面:
      return DissolveGrids(container->Child(1));
    case 抛光:
      return CreatePolishSet(container);
    default:
      return;
  }
}

void HouseGeneractor::CreatePolishSet(SceneObject* container) {
  const SceneObject* outline = container->Child(1);
  const auto* irregular = outline ? outline->Get<engine::MeshRenderer>() : nullptr;
  const SceneObject* floor = Required(container->FindContaining("抛光地板"), "a 抛光地板 to polish");

  SceneObject* set =
      Copy(Required(levelConfig->template_PolishGroundRealObj, "template_PolishGroundRealObj"), container);
  set->SetActive(true);
  Src_LevelNode& room = *Required(set->GetInChildren<Src_LevelNode>(), "a Src_LevelNode in its polish set");
  RendererOf(room.Plane_PaintDirtyFloor, "the dirty floor")->SetMaterial(levelConfig->mat_PolishGroundDirty);
  if (auto* paintable = room.Plane_PaintDirtyFloor->Get<engine::Paintable>();
      paintable && MainGameScene::instance->stepType != 抛光) {
    paintable->SetEnabled(false);
  }

  if (irregular && irregular->GetMesh()) {
    FitPolishToMesh(room, irregular->GetMesh(), floor->Position(), levelConfig->groundSize);
  } else {
    FitPolishToBox(room, RendererOf(floor, "抛光地板")->WorldBounds());
  }
}

void HouseGeneractor::CreatePointSet(const std::string& containerName) {
  SceneObject* points = SceneObject::Create(containerName + garden::kPointSetSuffix, gardenContainer_);
  Copy(Required(template_peripheralTriggerObj, "the builder's trigger areas"), points)->name =
      garden::kTriggerAreas;
  for (const char* spawn : {garden::kOwnerSpawn, garden::kPlayerSpawn}) {
    SceneObject::Create(spawn, points)->SetPosition(doors[0]->Position());
  }
  for (const char* holder : {garden::kFlowerSpots, garden::kFlowerSignSpot, garden::kSleepySpots}) {
    SceneObject::Create(holder, points);
  }
  if (levelConfig->collectGabageNum > 0) {
    SceneObject* cans = SceneObject::Create(garden::kSpecialCans, points);
    const auto& can = Required(op_peripheralTriggerArea, "op_peripheralTriggerArea")
                          ->list_peripheralTriggerAreaShowData.at(0)
                          .areaObjList.at(0);
    for (int i = 0; i < levelConfig->collectGabageNum; ++i) {
      Copy(Required(can, "an area for further cans"), cans)->name = Concat("特殊关卡垃圾桶", i);
    }
  }
  SceneObject::Create(garden::kDinosaurSpots, points);
}

void HouseGeneractor::SavePosByNeedList() {
  levelConfig->list_savePos_byNeedList = SavePositions(&*gardenContainer_);
}
