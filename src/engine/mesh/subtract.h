#pragma once

#include "engine/mesh/mesh.h"

namespace engine {

// Returns the slab with a hole punched straight through it, in the outline that the cutter has from above
// when placed at `cutterPlace`. The result is a set of closed prisms, in the slab's space.
SharedMesh Subtract(const Bounds& slab, const Mesh& cutter, const Mat4& cutterPlace);

}  // namespace engine
