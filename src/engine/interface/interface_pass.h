#pragma once

namespace engine::detail {

// Canvases in the world are drawn by each base camera, screen canvases over all cameras: one call each,
// unless they hold more pictures than one call can bind, or 3D objects.
void AddInterfacePasses();

}  // namespace engine::detail
