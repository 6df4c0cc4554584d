#pragma once

#include "framework/vela/singleton.h"

// The parents of all that a level creates.
class LayerManager : public SingletonBehaviour<LayerManager> {
 public:
  Ref<SceneObject> ResidentLayer;
  Ref<SceneObject> SceneLayer;
  Ref<SceneObject> StepTempLayer;  // carries the step; its children go when the level is cleared
  Ref<SceneObject> RopeLayer;      // the roles; its components simulate the pool cleaner's rope

  void OpenRopeSolver();  // only for the pool
  void ClearStepTempLayer();
  void Clear() { ClearStepTempLayer(); }

  static void Describe(Type<LayerManager>& type);
};
