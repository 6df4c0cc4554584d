#pragma once

#include "engine/scene/component.h"

namespace engine {

// A field of view that follows two fingers or the wheel. Somebody else hands it to a camera.
class PinchZoom : public Component {
 public:
  static void Describe(Type<PinchZoom>& type);

  void OnFrame() override;

  float zoom = 40;
  Vec2 limits{20, 70};
};

}  // namespace engine
