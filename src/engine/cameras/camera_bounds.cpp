/*
 * Lists the two corners of the box as the component's fields.
 */
#include "engine/cameras/camera_bounds.h"

#include "engine/assets/describe.h"

void engine::CameraBounds::Describe(Type<CameraBounds>& type) {
  type.Fields<&CameraBounds::min, &CameraBounds::max>();
}
DESCRIBED(engine::CameraBounds);
