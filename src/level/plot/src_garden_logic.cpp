#include "level/plot/src_garden_logic.h"

#include "engine/assets/template.h"
#include "engine/graphics/shell_grass.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/painting/paintable.h"
#include "level/main_game_scene.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "level/plot/pieces.h"
#include "state/spec_level_handle.h"

using engine::ShellGrass;
using enum EnumGameStepType;

namespace {

constexpr int kCutShellCount = 2;
// Of ten. The lawns of other days share the frame with today's work.
constexpr int kWaitingShellCount = 5, kGrownShellCount = 6;
constexpr int kLowDeviceShellCount = 5;
constexpr float kHalfAHouse = 2.5f;
constexpr Vec3 kOutOfReach{0, -100, 0};
constexpr float kAwaySeconds = 0.1f;  // a few physics steps
constexpr std::string_view kSupplyAreas[] = {"铺地板区域", "家具区域", "水补充区域"};

HouseGeneractor& Builder() { return *MainGameScene::instance->houseGeneractor; }

void Show(SceneObject* object, bool shown) {
  if (object) object->SetActive(shown);
}

void SetShells(ShellGrass* grass, int count) {
  grass->SetEnabled(true);
  grass->shellCount = count;
}

void SetOnMaterial(const ShellGrass* grass, std::string_view property, float value) {
  if (auto* renderer = grass->Get<engine::Renderer>()) renderer->OwnMaterial()->SetFloat(property, value);
}

void CutGrassCompleted_Land(const SceneObject* ts) {
  for (ShellGrass* grass : ts->GetAllInChildren<ShellGrass>()) {
    SetShells(grass, kCutShellCount);
    SetOnMaterial(grass, "_CutAll", 0);
  }
}

void CutGrassCompleted_Wall(const SceneObject* ts) {
  CutGrassCompleted_Land(ts);
  Show(ts->FindInChildren("草墙提示"), false);
}

void CutGrassCompleted_Bush(const SceneObject* ts) {
  for (ShellGrass* grass : ts->GetAllInChildren<ShellGrass>()) {
    SetShells(grass, kCutShellCount);
    grass->Object()->SetActive(false);
  }
}

void GrowGrassCompleted(const SceneObject* ts) {
  if (const CellGrass* lawn = Builder().CellGrassOf(长草_草坪)) {
    for (SceneObject* grass : lawn->grassObjs.Cells()) Show(grass, true);
    return;
  }
  for (ShellGrass* grass : ts->GetAllInChildren<ShellGrass>()) {
    SetOnMaterial(grass, "_GrowAll", 1);
    SetShells(grass, GameConfig::instance->isLowDevice ? kLowDeviceShellCount : kGrownShellCount);
  }
}

void TilingCompleted(const SceneObject* ts) {
  Show(ts->FindContaining("地板提示"), false);
  if (const SceneObject* tiles = ts->Child(0)) {
    for (SceneObject* tile : tiles->Children()) {
      tile->GetOrAdd<engine::BoxCollider>();
      Show(tile->Child(0), false);  // the mark of a free slot
    }
  }
}

void TransportFurnitureCompleted(const SceneObject* ts) {
  Show(ts->FindChild("其他"), false);
  for (SceneObject* group : ts->Children()) {
    if (group->Get<engine::Renderer>()) {  // a piece that stands as it was authored: nobody walks through it
      group->GetOrAdd<engine::BoxCollider>();
      group->GetOrAdd<engine::NavObstacle>();
    }
    for (const SceneObject* slot : group->Children()) {
      Show(slot->FindChild("家具位置提示"), false);
      Show(slot->FindChild("家具"), true);
    }
  }
}

void ShowCompleted(EnumGameStepType kind, SceneObject* node) {
  node->SetActive(kind != 吸垃圾 && kind != 破碎地面 && kind != 铲地板);  // of those nothing is left
  switch (kind) {
    case 铺地板:
      return TilingCompleted(node);
    case 抛光:
      return Show(node->FindInChildren("Plane_抛光地板"), false);
    case 放家具:
      return TransportFurnitureCompleted(node);
    case 割草_草坪:
    case 铲草皮:
      return CutGrassCompleted_Land(node);
    case 割草_草墙:
      return CutGrassCompleted_Wall(node);
    case 割草_灌木:
      return CutGrassCompleted_Bush(node);
    case 长草_草坪:
      return GrowGrassCompleted(node);
    default:
      return;
  }
}

void ShowWaiting(EnumGameStepType kind, SceneObject* node) {
  if (kind == 抛光) {
    node->SetActive(true);
    Show(node->FindInChildren("Plane_抛光反射"), false);
    Show(node->FindInChildren("抛光反射遮罩"), false);
    Show(node->FindInChildren("Plane_抛光地板"), true);
  } else if (kind == 割草_草墙) {
    node->SetActive(true);
    Show(node->FindInChildren("草墙提示"), false);
    Show(node->FindChild("trimmed"), false);  // it lies unseen inside the wild one
    if (auto* sheet = node->GetInChildren<engine::Paintable>()) sheet->SetEnabled(false);
  } else if (kind == 铲地板) {
    node->SetActive(true);
  } else if (kind == 割草_草坪) {
    node->SetActive(true);
    for (ShellGrass* grass : node->GetAllInChildren<ShellGrass>()) SetShells(grass, kWaitingShellCount);
    if (auto* sheet = node->GetInChildren<engine::Paintable>()) sheet->SetEnabled(false);
  } else if (kind == 破碎地面) {
    node->SetActive(true);
    if (SceneObject* whole = node->Child(0)) whole->GetOrAdd<engine::MeshCollider>();
  }
}

}  // namespace

Src_GardenLogic* Src_GardenLogic::Init() {
  houseMasterTemplate = Builder().levelConfig->houseMasterTemplate;
  sleepDogTemplate = Builder().levelConfig->sleepDogTemplate;
  gardenContainerTs_ = Builder().Object()->FindInChildren(garden::kContainer);

  const EnumGameStepType today = MainGameScene::instance->stepType;
  currStepTs = NodeOf(today);
  currPosConfigTs = gardenContainerTs_->FindChild(EnumName(today) + garden::kPointSetSuffix);
  for (SceneObject* node : gardenContainerTs_->Children()) {
    if (node->name != garden::kDecorativeHouse)
      node->SetActive(node == currStepTs || node == currPosConfigTs);
  }

  if (currPosConfigTs) ReadPointSet(today);
  if (currStepTs) {
    for (ShellGrass* grass : currStepTs->GetAllInChildren<ShellGrass>()) {
      if (!Builder().CellGrassOf(today)) SetShells(grass, ShellGrass::kFullShellCount);
    }
  }
  return this;
}

SceneObject* Src_GardenLogic::NodeOf(EnumGameStepType kind) const {
  return gardenContainerTs_->FindChild(EnumName(kind));
}

void Src_GardenLogic::ReadPointSet(EnumGameStepType kind) {
  const SceneObject& points = *currPosConfigTs;
  currPeripheralTriggerAreaTs = points.FindChild(garden::kTriggerAreas);
  if (currPeripheralTriggerAreaTs) ShowAreas(kind);
  if (const SceneObject* spawn = points.FindChild(garden::kPlayerSpawn)) playerBornPos = spawn->Position();
  if (const SceneObject* spawn = points.FindChild(garden::kOwnerSpawn))
    houseMasterBornPos = spawn->Position();
  dinasaurContainerTs = points.FindChild(garden::kDinosaurSpots);

  const SceneObject* cans = points.FindChild(garden::kSpecialCans);
  if (!cans || cans->ChildCount() == 0) return;
  if (currGabageBarrelAreaTs) allGarbageBarrelPos.push_back(currGabageBarrelAreaTs->Position());
  for (const SceneObject* can : cans->Children()) allGarbageBarrelPos.push_back(can->Position());
}

void Src_GardenLogic::ShowAreas(EnumGameStepType kind) {
  const SceneObject& areas = *currPeripheralTriggerAreaTs;
  currUpgradeAreaTs = areas.FindInChildren("升级触发区域");
  currGabageBarrelAreaTs = areas.FindInChildren("垃圾回收触发区域");
  currGabageBarrelObjTs = areas.FindInChildren("垃圾桶");
  currPaperBoxAreaTs = areas.FindInChildren("铺地板区域");
  currWaterAreaTs = areas.FindInChildren("水补充区域");

  for (SceneObject* area : areas.Children()) area->SetActive(false);
  const auto& shown = construction::Required(Builder().op_peripheralTriggerArea, "op_peripheralTriggerArea");
  for (const auto& entry : shown->list_peripheralTriggerAreaShowData) {
    if (entry.stepType != kind) continue;
    for (const auto& listed : entry.areaObjList) {
      if (listed) Show(areas.FindChild(listed->Root()->name), true);
    }
  }
}

Vec3 Src_GardenLogic::HouseFront() const {
  const SceneObject* house = gardenContainerTs_->FindInChildren("house");
  return house ? house->Position() - kForward * kHalfAHouse : kZero;
}

Vec3 Src_GardenLogic::StationAt(Vec3 place) const {
  const SceneObject* furtherCans =
      currPosConfigTs ? currPosConfigTs->FindChild(garden::kSpecialCans) : nullptr;
  for (const SceneObject* areas :
       {static_cast<const SceneObject*>(currPeripheralTriggerAreaTs.Get()), furtherCans}) {
    for (int i = 0; areas && i < areas->ChildCount(); ++i) {
      const SceneObject* area = areas->Child(i);
      const SceneObject* ring = area->IsActiveSelf() ? area->FindChild("ring") : nullptr;
      if (ring && engine::SamePosition(Flat(area->Position()), Flat(place))) return ring->Position();
    }
  }
  return place;
}

void Src_GardenLogic::InitWaitStep() {
  if (SpecLevelHandle::s_canEnter) return;
  for (const EnumGameStepType kind : MainGameScene::instance->curHouseWaitStep) {
    if (SceneObject* node = NodeOf(kind)) ShowWaiting(kind, node);
    ShowDressing(garden::kBefore, kind);
  }
}

void Src_GardenLogic::InitCompleteStepRes() {
  if (SpecLevelHandle::s_canEnter) return;
  for (const EnumGameStepType kind : MainGameScene::instance->curHouseCompleteStep) {
    if (SceneObject* node = NodeOf(kind)) ShowCompleted(kind, node);
    ShowDressing(garden::kAfter, kind);
  }
}

void Src_GardenLogic::ShowDressing(std::string_view when, EnumGameStepType kind) const {
  Show(gardenContainerTs_->NeedChild(garden::kDecorativeHouse)->FindInChildren(Concat(when, kind)), true);
}

void Src_GardenLogic::DoQuickSH() { StartRoutine(IEnum_DoQuickSH()); }

Routine Src_GardenLogic::IEnum_DoQuickSH() {
  for (int i = 0; currPeripheralTriggerAreaTs && i < currPeripheralTriggerAreaTs->ChildCount(); ++i) {
    const SceneObject* area = currPeripheralTriggerAreaTs->NeedChild(i);
    const Ref<SceneObject> trigger = area->Child(0);
    if (!trigger || !area->IsActiveSelf() || std::ranges::count(kSupplyAreas, area->name) == 0) continue;

    trigger->SetPosition(trigger->Position() + kOutOfReach);
    co_await Seconds(kAwaySeconds);
    if (trigger) trigger->SetPosition(trigger->Position() - kOutOfReach);
  }
}
