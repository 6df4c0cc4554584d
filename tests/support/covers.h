#pragma once

#include "engine/graphics/renderer.h"
#include "support/triangle.h"

// Whether a solid part of `thing` hides a point, such as a face, from a camera.
inline bool Covers(const engine::Renderer& thing, Vec3 lens, Vec3 seen) {
  constexpr float kBeforeIt = 0.97f;  // share of the distance; a hit beyond it is on the point's own surface
  const engine::Shader shader = thing.SharedMaterial()->shader;
  if (!thing.GetMesh() || shader == engine::Shader::Hidden || shader == engine::Shader::Leaves) return false;
  const Bounds box = thing.WorldBounds();
  if (!box.Intersects({glm::min(lens, seen), glm::max(lens, seen)})) return false;
  const engine::MeshData& mesh = thing.GetMesh()->Data();
  const auto corner = [&](size_t i) {
    return thing.Object()->ToWorld(mesh.vertices[mesh.indices[i]].position);
  };
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    if (WayToTriangle({lens, seen - lens}, corner(i), corner(i + 1), corner(i + 2)) < kBeforeIt) return true;
  }
  return false;
}
