#pragma once

#include <memory>

#include "engine/interface/graphic.h"

namespace engine {

class Sprite;

// Draws the particles of the emitter on its object among the other things of a canvas. The emitter adds it.
class ParticleGraphic : public Graphic {
 public:
  void Refresh() { Changed(); }
  void Paint(Painter& painter, const Rect& rect) override;

 private:
  std::shared_ptr<Sprite> icon_;
};

namespace detail {
void AddParticlePass();  // those in the world: one call for each kind of bit
}

}  // namespace engine
