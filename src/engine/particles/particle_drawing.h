#pragma once

#include <memory>

#include "engine/interface/graphic.h"

namespace engine {

class Sprite;

// Draws the particles of the emitter on the same object as part of a canvas. The emitter adds this component.
class ParticleGraphic : public Graphic {
 public:
  void Refresh() { Changed(); }
  void Paint(Painter& painter, const Rect& rect) override;

 private:
  std::shared_ptr<Sprite> icon_;
};

namespace detail {
void AddParticlePass();  // draws the particles in the world, with one call per shape
}

}  // namespace engine
