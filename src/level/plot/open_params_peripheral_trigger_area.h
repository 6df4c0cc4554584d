#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

struct PeripheralTriggerAreaShowData {
  std::string name;  // only for people who read the file
  EnumGameStepType stepType = EnumGameStepType::None;
  std::vector<std::shared_ptr<Template>> areaObjList;  // the areas with these templates' names are shown

  static void Describe(Type<PeripheralTriggerAreaShowData>& type);
};

// Which of the areas under "触发区" each kind of work needs.
struct OpenParams_PeripheralTriggerArea : engine::Asset {
  // The first area of the first entry is a garbage can; a dinosaur park's additional cans are copies of it.
  std::vector<PeripheralTriggerAreaShowData> list_peripheralTriggerAreaShowData;

  static void Describe(Type<OpenParams_PeripheralTriggerArea>& type);
};
