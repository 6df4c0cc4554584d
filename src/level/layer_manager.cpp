/*
 * Switches the rope simulation to suit the day's tool and empties the step layer when a level is
 * cleared.
 */
#include "level/layer_manager.h"

#include "engine/assets/describe.h"
#include "framework/vela/tools.h"
#include "state/global_data.h"
#include "state/step_facts.h"

void LayerManager::Describe(Type<LayerManager>& type) {
  type.Fields<&LayerManager::ResidentLayer, &LayerManager::SceneLayer, &LayerManager::StepTempLayer,
              &LayerManager::RopeLayer>();
}
DESCRIBED(LayerManager);

// Needs the day's step type, so InitConfData must have set it before PlayManager calls this.
void LayerManager::OpenRopeSolver() {
  const bool hasRope = StepFacts::Of(GlobalData::currentStepType).tool == EToolsType::泳池清洁器;
  for (Component* simulation : RopeLayer->Components()) simulation->SetEnabled(hasRope);
}

void LayerManager::ClearStepTempLayer() { Tools::ClearChildren(StepTempLayer); }
