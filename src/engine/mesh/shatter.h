#pragma once

#include "engine/mesh/mesh.h"

namespace engine {

struct Shard {
  SharedMesh mesh;  // convex, with its origin at its foot
  Vec3 place;       // position of the shard's origin in the original mesh
};

// Breaks a flat mesh, seen from above, into shards around random points. Meshes from recipes aren't closed,
// so the shards are upright prisms cut from the mesh's convex outline, in the colour of its first part. Equal
// seeds give equal shards. Returns nothing for a mesh without an area.
std::vector<Shard> Shatter(const Mesh& mesh, uint32_t seed, int pieces);

}  // namespace engine
