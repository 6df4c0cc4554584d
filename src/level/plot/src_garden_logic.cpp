/*
 * Selects, by the name of today's work, which nodes of the garden container are active, and reads
 * positions from the matching point set. Init must run first: it finds the container that the
 * other methods search, and it switches off the nodes that InitWaitStep and InitCompleteStepRes
 * may then show again for other work. StationAt and DoQuickSH work on the trigger areas that Init
 * found, and do nothing special if the layout has none.
 */
#include "level/plot/src_garden_logic.h"

#include "engine/assets/template.h"
#include "engine/graphics/shell_grass.h"
#include "level/main_game_scene.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "level/plot/pieces.h"
#include "level/work/step_kinds.h"
#include "state/spec_level_handle.h"

using construction::Show;
using engine::ShellGrass;

namespace {

constexpr Vec3 kOutOfReach{0, -100, 0};
constexpr float kAwaySeconds = 0.1f;  // how long a trigger is moved away, so that everyone leaves it
// Compared with the names of the area nodes, so they must match the layout exactly.
constexpr std::string_view kSupplyAreas[] = {"铺地板区域", "家具区域", "水补充区域"};

HouseGeneractor& Builder() { return *MainGameScene::instance->houseGeneractor; }

}  // namespace

Src_GardenLogic* Src_GardenLogic::Init() {
  houseMasterTemplate = Builder().levelConfig->houseMasterTemplate;
  sleepDogTemplate = Builder().levelConfig->sleepDogTemplate;
  gardenContainerTs_ = Builder().Object()->FindInChildren(garden::kContainer);

  const EnumGameStepType today = MainGameScene::instance->stepType;
  currStepTs = NodeOf(today);
  currPosConfigTs = gardenContainerTs_->FindChild(EnumName(today) + garden::kPointSetSuffix);
  for (SceneObject* node : gardenContainerTs_->Children()) {
    // The decorative house keeps its state, because ShowDressing shows parts inside it for other
    // work. Every other child is active only if it belongs to today.
    if (node->name != garden::kDecorativeHouse)
      node->SetActive(node == currStepTs || node == currPosConfigTs);
  }

  if (currPosConfigTs) ReadPointSet(today);
  // Without cell grass for today, the grass in today's node is drawn itself, with the full number
  // of shells.
  if (currStepTs && !Builder().CellGrassOf(today)) {
    for (ShellGrass* grass : currStepTs->GetAllInChildren<ShellGrass>()) {
      grass->SetEnabled(true);
      grass->shellCount = ShellGrass::kFullShellCount;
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
  // Must come before the cans are collected below, because it finds the area whose position starts
  // that list.
  if (currPeripheralTriggerAreaTs) ShowAreas(kind);
  if (const SceneObject* spawn = points.FindChild(garden::kPlayerSpawn)) playerBornPos = spawn->Position();
  if (const SceneObject* spawn = points.FindChild(garden::kOwnerSpawn))
    houseMasterBornPos = spawn->Position();
  dinasaurContainerTs = points.FindChild(garden::kDinosaurSpots);

  const SceneObject* cans = points.FindChild(garden::kSpecialCans);
  // The list stays empty without further cans, even if the usual area exists. With that area and
  // two further cans it gets three positions, the usual one first.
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

  // Everything goes off first, so an area that the table doesn't list for this work stays hidden.
  for (SceneObject* area : areas.Children()) area->SetActive(false);
  const auto& shown = construction::Required(Builder().op_peripheralTriggerArea, "op_peripheralTriggerArea");
  for (const auto& entry : shown->list_peripheralTriggerAreaShowData) {
    if (entry.stepType != kind) continue;
    for (const auto& listed : entry.areaObjList) {
      // Only the name of the listed object's root is used, to find the child of the same name in
      // this layout.
      if (listed) Show(areas.FindChild(listed->Root()->name), true);
    }
  }
}

Vec3 Src_GardenLogic::StationAt(Vec3 place) const {
  const SceneObject* furtherCans =
      currPosConfigTs ? currPosConfigTs->FindChild(garden::kSpecialCans) : nullptr;
  // The trigger areas are searched before the further cans, and the first match wins. The cast
  // gives both pointers the same type, which the list needs. Either may be null; the inner loop
  // then ends at once.
  for (const SceneObject* areas :
       {static_cast<const SceneObject*>(currPeripheralTriggerAreaTs.Get()), furtherCans}) {
    for (int i = 0; areas && i < areas->ChildCount(); ++i) {
      const SceneObject* area = areas->Child(i);
      const SceneObject* ring = area->IsActiveSelf() ? area->FindChild("ring") : nullptr;
      // Heights are ignored in the comparison, but the returned position has the ring's own
      // height. Inactive areas and those without a ring never match.
      if (ring && engine::SamePosition(Flat(area->Position()), Flat(place))) return ring->Position();
    }
  }
  return place;
}

void Src_GardenLogic::InitWaitStep() {
  if (SpecLevelHandle::s_canEnter) return;
  for (const EnumGameStepType kind : MainGameScene::instance->curHouseWaitStep) {
    const StepKind* work = StepKind::Find(kind);
    SceneObject* node = NodeOf(kind);
    // The dressing below is shown even if this work has no node of its own in the garden.
    if (work && node) work->showWaiting(node);
    ShowDressing(garden::kBefore, kind);
  }
}

void Src_GardenLogic::InitCompleteStepRes() {
  if (SpecLevelHandle::s_canEnter) return;
  for (const EnumGameStepType kind : MainGameScene::instance->curHouseCompleteStep) {
    const StepKind* work = StepKind::Find(kind);
    SceneObject* node = NodeOf(kind);
    if (work && node) work->showDone(node);
    ShowDressing(garden::kAfter, kind);
  }
}

void Src_GardenLogic::ShowDressing(std::string_view when, EnumGameStepType kind) const {
  Show(gardenContainerTs_->NeedChild(garden::kDecorativeHouse)->FindInChildren(Concat(when, kind)), true);
}

void Src_GardenLogic::DoQuickSH() { StartRoutine(IEnum_DoQuickSH()); }

// Moves the triggers one after another, not together: with three active supply areas the whole
// pass takes at least 0.3 seconds.
Routine Src_GardenLogic::IEnum_DoQuickSH() {
  for (int i = 0; currPeripheralTriggerAreaTs && i < currPeripheralTriggerAreaTs->ChildCount(); ++i) {
    const SceneObject* area = currPeripheralTriggerAreaTs->NeedChild(i);
    // Held as a reference, because the trigger may be destroyed during the wait.
    const Ref<SceneObject> trigger = area->Child(0);
    if (!trigger || !area->IsActiveSelf() || std::ranges::count(kSupplyAreas, area->name) == 0) continue;

    trigger->SetPosition(trigger->Position() + kOutOfReach);
    co_await Seconds(kAwaySeconds);
    // Undoes the shift instead of restoring a saved position, so a move made during the wait is
    // kept.
    if (trigger) trigger->SetPosition(trigger->Position() - kOutOfReach);
  }
}
