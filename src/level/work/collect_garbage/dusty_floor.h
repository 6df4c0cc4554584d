#pragma once

#include <vector>

#include "framework/engine_names.h"

// Paving that comes clean where it is vacuumed, and gives up the leaves below its child "litter". It is only
// to look at. Beside a Paintable, and a PaintBrush that reaches no other layer.
class DustyFloor : public Component {
 public:
  void Sweep(Vec3 place, float radius);
  void SweepAll(Vec3 from);  // in a ring that spreads

  void OnStart() override;

 private:
  void Clean(Vec3 middle, float radius, bool sucksIn);

  std::vector<Ref<SceneObject>> litter_;  // what still lies
  bool isClean_ = false;
  Vec3 lastPlace_{};
};
