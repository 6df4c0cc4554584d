#pragma once

#include "framework/engine_names.h"

// Belongs on the box that darkens the world behind a window. The box fades in. When the window closes, a copy
// below all views fades out, so that buttons and counters are visible at once. If the next window opens
// meanwhile, its shade starts as dark as the copy still is.
class WindowShade : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};
