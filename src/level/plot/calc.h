#pragma once

#include "framework/engine_names.h"

class Calc {
 public:
  // The area of its mesh as stored, whatever its scale.
  static float CalcMeshTotalMesh(const SceneObject* obj);
};
