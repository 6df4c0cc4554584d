#pragma once

#include "framework/engine_names.h"

class Calc {
 public:
  // The area of the object's mesh, without its scale.
  static float CalcMeshTotalMesh(const SceneObject* obj);
};
