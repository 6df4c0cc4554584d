#pragma once

#include "framework/engine_names.h"

// For the box that darkens the world behind a window. It fades in, and fades out after the window has closed;
// by then it is below all views, so that buttons and counters are visible at once. The next window continues
// from that darkness.
class WindowShade : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};
