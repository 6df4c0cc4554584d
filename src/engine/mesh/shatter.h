#pragma once

#include "engine/mesh/mesh.h"

namespace engine {

struct Shard {
  SharedMesh mesh;  // convex, with its origin at its foot
  Vec3 place;       // of that origin in the whole
};

// Cuts a flat thing, seen from above, into the cells around random points. Recipes are no closed bodies, so
// the shards are upright prisms of its convex outline, in the colour of its first part. Equal seed, equal
// shards. None for a mesh without an area.
std::vector<Shard> Shatter(const Mesh& mesh, uint32_t seed, int pieces);

}  // namespace engine
