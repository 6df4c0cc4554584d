#pragma once

#include "framework/engine_names.h"

// The base of every kind of work.
class BaseStepClass : public Component {
 public:
  virtual void UpgradeCapacity() {}  // the player's capacity has changed
};
