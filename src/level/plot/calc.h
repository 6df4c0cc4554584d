#pragma once

#include "framework/engine_names.h"

class Calc {
 public:
  // The area of the object's mesh, ignoring the object's scale.
  static float CalcMeshTotalMesh(const SceneObject* obj);
};
