#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

// Prepares the garden for today's work: shows the objects and areas that the work needs, and what is visible
// of the house's other work. Also finds the positions for people and garbage cans.
class Src_GardenLogic : public Component {
 public:
  // Each is null if the layout has no such node.
  Ref<SceneObject> currStepTs;                   // the node with the objects for today's work
  Ref<SceneObject> currPosConfigTs;              // the node with the positions for today's work
  Ref<SceneObject> currPeripheralTriggerAreaTs;  // "触发区", the parent of all areas; only today's are active
  Ref<SceneObject> currGabageBarrelAreaTs;       // where workers unload; its child "触发区域" is the trigger
  Ref<SceneObject> currGabageBarrelObjTs;        // the can in that area
  Ref<SceneObject> currUpgradeAreaTs, currPaperBoxAreaTs, currWaterAreaTs;
  Ref<SceneObject> dinasaurContainerTs;

  std::shared_ptr<Template> houseMasterTemplate, sleepDogTemplate;
  Vec3 playerBornPos{}, houseMasterBornPos{};
  std::vector<Vec3> allGarbageBarrelPos;  // empty unless the level has additional cans

  SceneObject* GardenContainerTs() const { return gardenContainerTs_; }

  SceneObject* NodeOf(EnumGameStepType kind) const;  // the node with that work's objects; may be null
  // If an area has its origin at `place`, returns where its can, barrel or stack is, else `place`.
  Vec3 StationAt(Vec3 place) const;

  Src_GardenLogic* Init();     // call it right after the build
  void InitWaitStep();         // shows what is already visible of the house's later work
  void InitCompleteStepRes();  // shows the results of the house's earlier work
  void DoQuickSH();            // makes everyone in a supply area enter it again

 private:
  void ReadPointSet(EnumGameStepType kind);
  void ShowDressing(std::string_view when, EnumGameStepType kind) const;
  void ShowAreas(EnumGameStepType kind);
  Routine IEnum_DoQuickSH();

  Ref<SceneObject> gardenContainerTs_;
};
