#pragma once

#include "framework/engine_names.h"

// For the box that darkens the world behind a window. It fades in, and fades out after the window has closed;
// by then it is below all views, so that buttons and counters are visible at once. If the next window
// opens during the fade, its shade starts as dark as this one still is.
class WindowShade : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};
