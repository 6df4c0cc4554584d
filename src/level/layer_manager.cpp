#include "level/layer_manager.h"

#include "engine/assets/describe.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"

void LayerManager::Describe(Type<LayerManager>& type) {
  type.Fields<&LayerManager::ResidentLayer, &LayerManager::SceneLayer, &LayerManager::StepTempLayer,
              &LayerManager::RopeLayer>();
}
DESCRIBED(LayerManager);

void LayerManager::OpenRopeSolver() {
  const bool atPool = PlayManager::instance->currentStepType == EnumGameStepType::清洁泳池;
  for (Component* simulation : RopeLayer->Components()) simulation->SetEnabled(atPool);
}

void LayerManager::ClearStepTempLayer() { Tools::ClearChildren(StepTempLayer); }
