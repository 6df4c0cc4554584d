#pragma once

#include "engine/scene/component.h"

namespace engine {

// On the object of a virtual camera: while this is enabled, the camera stays in this box of the world.
class CameraBounds : public Component {
 public:
  Vec3 min{}, max{};

  static void Describe(Type<CameraBounds>& type);
};

}  // namespace engine
