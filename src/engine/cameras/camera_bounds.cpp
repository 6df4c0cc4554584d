#include "engine/cameras/camera_bounds.h"

#include "engine/assets/describe.h"

void engine::CameraBounds::Describe(Type<CameraBounds>& type) {
  type.Field("min", &CameraBounds::min);
  type.Field("max", &CameraBounds::max);
}
DESCRIBED(engine::CameraBounds);
