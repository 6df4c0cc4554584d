#pragma once

#include "framework/engine_names.h"

// The challenge of the sleeping dog.
class GameTaskCom_SleepMan : public Component {
 public:
  static constexpr float kAwakePercent = 100;

  float wakePercent = 0;  // rises with noise near the dog; may sink a little below 0
};
