#pragma once

#include "framework/engine_names.h"

class Calc {
 public:
  static float CalcMeshTotalMesh(
      const SceneObject* obj);  // the area of its mesh as stored, whatever its scale
};
