#pragma once

#include "engine/scene/component.h"

namespace engine {

// A field of view that is changed by pinching or by the mouse wheel. Other code applies it to a camera.
class PinchZoom : public Component {
 public:
  static void Describe(Type<PinchZoom>& type);

  void OnFrame() override;

  float zoom = 40;  // the field of view in degrees, so a smaller value enlarges
  Vec2 limits{20, 70};
};

}  // namespace engine
