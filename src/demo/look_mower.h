#pragma once

#include "framework/engine_names.h"

class LookStroller;

namespace engine {
class PaintBrush;
class Paintable;
}  // namespace engine

// The mower of the showcase level: it cuts the lawn and throws clippings, and after each lap the grass grows
// back. The brush is on its object, the emitter on a child.
class LookMower : public Component {
 public:
  static void Describe(Type<LookMower>& type);

  void OnLateFrame() override;

  Ref<LookStroller> worker;
  Ref<engine::Paintable> lawn;
  Ref<engine::PaintBrush> regrowth;

 private:
  bool IsLongAt(Vec3 point) const;

  std::optional<Vec3> lastCut_;
  int laps_ = 0;
  float growsFor_ = 0;
};
