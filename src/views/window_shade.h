#pragma once

#include "framework/engine_names.h"

// On the box that darkens the world behind a window. It comes softly, and goes as softly once the window has
// closed. What is left then lies below all views: buttons and counters are there at once. The next window
// takes over from there.
class WindowShade : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
};
