#pragma once

#include "framework/vela/singleton.h"

// The parents of everything that a level adds to its plot.
class LayerManager : public SingletonBehaviour<LayerManager> {
 public:
  Ref<SceneObject> ResidentLayer;
  Ref<SceneObject> SceneLayer;
  // The current step is a component of this object. Its children are destroyed when the level is cleared.
  Ref<SceneObject> StepTempLayer;
  Ref<SceneObject> RopeLayer;  // the parent of all roles; its components simulate the pool cleaner's rope

  void OpenRopeSolver();  // simulates the rope only if today's work is in the pool
  void ClearStepTempLayer();
  void Clear() { ClearStepTempLayer(); }

  static void Describe(Type<LayerManager>& type);
};
