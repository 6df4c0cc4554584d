#include "level/plot/open_params_peripheral_trigger_area.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"

void PeripheralTriggerAreaShowData::Describe(Type<PeripheralTriggerAreaShowData>& type) {
  type.Field("name", &PeripheralTriggerAreaShowData::name);
  type.Field("stepType", &PeripheralTriggerAreaShowData::stepType);
  type.Field("areaObjList", &PeripheralTriggerAreaShowData::areaObjList);
}
DESCRIBED(PeripheralTriggerAreaShowData);

void OpenParams_PeripheralTriggerArea::Describe(Type<OpenParams_PeripheralTriggerArea>& type) {
  type.Field("list_peripheralTriggerAreaShowData",
             &OpenParams_PeripheralTriggerArea::list_peripheralTriggerAreaShowData);
}
DESCRIBED(OpenParams_PeripheralTriggerArea);
