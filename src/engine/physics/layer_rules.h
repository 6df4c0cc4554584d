#pragma once

#include <array>

#include "engine/scene/project.h"

namespace engine::physics {

// Which layers collide. All do, except where content/physics.json says otherwise.
class LayerRules {
 public:
  LayerRules();

  LayerMask CollidingWith(int layer) const { return meets_[layer]; }
  bool Collide(int a, int b) const { return meets_[a] & LayerBit(b); }
  LayerMask StopsCharacter(int characterLayer) const { return meets_[characterLayer] & ~walkThrough_; }

 private:
  std::array<LayerMask, 32> meets_;
  LayerMask walkThrough_ = 0;
};

}  // namespace engine::physics
