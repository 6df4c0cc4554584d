#pragma once

#include "framework/engine_names.h"

// A role's part in trimming a hedge.
class Src_RoleCutGrassWall : public Component {
 public:
  bool IsPrepareToCut = false;           // asks for the cutter to go up
  bool ShouldReturnToWalkState = false;  // ... and to come down again
};
