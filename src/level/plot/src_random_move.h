#pragma once

#include "framework/engine_names.h"

// A critter among the garbage. It lies still, since no level sets it wandering.
class Src_RandomMove : public Component {
 public:
  float speed = 0;  // units a second
};
