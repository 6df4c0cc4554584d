#pragma once

#include "engine/scene/component.h"

namespace engine {

// Beside a virtual camera: while it is enabled, the point of view stays in this box of the world.
class CameraBounds : public Component {
 public:
  Vec3 min{}, max{};

  static void Describe(Type<CameraBounds>& type);
};

}  // namespace engine
