#pragma once

#include "engine/mesh/mesh.h"

namespace engine {

struct Shard {
  SharedMesh mesh;  // convex, with its origin at its foot
  Vec3 place;       // where that origin is in the whole
};

// Cuts a flat thing, seen from above, into cells around random points. Meshes from recipes aren't closed, so
// the shards are upright prisms of the convex outline, in the colour of the first part. Equal seeds give
// equal shards. Empty for a mesh without an area.
std::vector<Shard> Shatter(const Mesh& mesh, uint32_t seed, int pieces);

}  // namespace engine
