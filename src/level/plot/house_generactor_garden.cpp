// The garden: a container for each kind of work that the layout has, and a set of points for each container.

#include "engine/assets/template.h"
#include "engine/navigation/nav_obstacle.h"
#include "level/main_game_scene.h"
#include "level/plot/garden_names.h"
#include "level/plot/house_generactor.h"
#include "level/plot/open_params_peripheral_trigger_area.h"
#include "level/plot/pieces.h"
#include "level/plot/saved_positions.h"
#include "level/work/step_kinds.h"

using namespace construction;

// Needs at least one door, as doors[0] is read here and in CreatePointSet. The containers come
// first and their names are collected, then each name gets a point set, and saved positions are
// applied once the whole tree stands.
void HouseGeneractor::GardenInit() {
  gardenContainer_ = SceneObject::Create(garden::kContainer, Object());
  Copy(Required(levelConfig->template_decorativeHouseObj, "template_decorativeHouseObj"), gardenContainer_)
      ->name = garden::kDecorativeHouse;

  std::vector<std::string> containers;
  for (const StepKind& kind : StepKind::All()) {
    SceneObject* container =
        kind.container ? Copy((*levelConfig).*kind.container, gardenContainer_) : nullptr;
    if (!container) continue;
    // The name has to be set before furnish runs: CreateGrassSurface parses it back into the kind
    // of step.
    container->name = containers.emplace_back(EnumName(kind.type));
    kind.furnish(*this, container);
  }
  // Work in the house's rooms has no garden container of its own, but its point set needs one.
  const StepKind* today = StepKind::Find(MainGameScene::instance->stepType);
  // The count keeps a kind that was already copied above from getting a second container, and with
  // it a second point set, of the same name.
  if (today && today->WorksInRooms(!Houses.empty()) &&
      std::ranges::count(containers, EnumName(today->type)) == 0) {
    SceneObject::Create(containers.emplace_back(EnumName(today->type)), gardenContainer_);
  }

  for (const std::string& name : containers) CreatePointSet(name);
  ApplySavedPositions(gardenContainer_, *levelConfig);
  if (doors[0]->Get<engine::NavObstacle>()) Log("balabala");
  CalcArea();
}

// The set is a sibling of its container and is tied to it by name alone. Both spawns start at the
// first door, until saved positions are applied.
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
  // Each can is a copy of the first area in the first entry, numbered from 0: a collectGabageNum
  // of 3 gives the endings 0, 1 and 2. With 0, even the holder is left out.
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

// Replaces the config's whole list with the positions under gardenContainer_, the same tree that
// GardenInit hands to ApplySavedPositions.
void HouseGeneractor::SavePosByNeedList() {
  levelConfig->list_savePos_byNeedList = SavePositions(&*gardenContainer_);
}
