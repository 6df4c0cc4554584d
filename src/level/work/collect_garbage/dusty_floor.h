#pragma once

#include <vector>

#include "framework/engine_names.h"

// Paving that becomes clean where it is vacuumed. The leaves there vanish too; they are in the child
// "litter". This is for show only and doesn't count as work. The object also needs a Paintable, and a
// PaintBrush that paints only the layer of this object.
class DustyFloor : public Component {
 public:
  void Sweep(Vec3 place, float radius);
  void SweepAll(Vec3 from);  // cleans everything, in a spreading ring

  void OnStart() override;

 private:
  void Clean(Vec3 middle, float radius, bool sucksIn);

  std::vector<Ref<SceneObject>> litter_;  // the leaves that are left
  bool isClean_ = false;
  Vec3 lastPlace_{};
};
