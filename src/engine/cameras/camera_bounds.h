#pragma once

#include "engine/scene/component.h"

namespace engine {

// Belongs on the object of a virtual camera. While enabled, it keeps the camera inside a box, given in
// world coordinates.
class CameraBounds : public Component {
 public:
  Vec3 min{}, max{};

  static void Describe(Type<CameraBounds>& type);
};

}  // namespace engine
