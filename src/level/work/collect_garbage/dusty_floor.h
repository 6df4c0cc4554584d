#pragma once

#include "framework/engine_names.h"

// Paving that comes clean where it is vacuumed. It is only to look at. Beside a Paintable, and a PaintBrush
// that reaches no other layer.
class DustyFloor : public Component {
 public:
  void Sweep(Vec3 place, float radius);
  void SweepAll(Vec3 from);  // in a ring that spreads

 private:
  bool isClean_ = false;
  Vec3 lastPlace_{};
};
