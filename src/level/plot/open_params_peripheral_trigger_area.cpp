/*
 * Lists the members of the trigger area asset and its entries for the description system, so a new
 * member has to be added here too.
 */
#include "level/plot/open_params_peripheral_trigger_area.h"

#include "engine/assets/describe.h"
#include "engine/assets/template.h"

void PeripheralTriggerAreaShowData::Describe(Type<PeripheralTriggerAreaShowData>& type) {
  type.Fields<&PeripheralTriggerAreaShowData::name, &PeripheralTriggerAreaShowData::stepType,
              &PeripheralTriggerAreaShowData::areaObjList>();
}
DESCRIBED(PeripheralTriggerAreaShowData);

// The entries are structs described above, so the list of them is the single field.
void OpenParams_PeripheralTriggerArea::Describe(Type<OpenParams_PeripheralTriggerArea>& type) {
  type.Fields<&OpenParams_PeripheralTriggerArea::list_peripheralTriggerAreaShowData>();
}
DESCRIBED(OpenParams_PeripheralTriggerArea);
