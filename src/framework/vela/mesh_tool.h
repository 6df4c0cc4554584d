// Mesh measurements, for setting up levels and houses.
#pragma once

#include <functional>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
struct MeshData;
}

namespace Vela::Common {

class MeshTool {
 public:
  // Fits the target's box collider, adding one if needed, around everything that it and its descendants draw,
  // and returns that box. It is measured at the origin without rotation, but with the scale. `isActive` skips
  // hidden objects.
  static Bounds SpownCollider(SceneObject* target, bool isActive = false);

  // Random points at `height` from which a ray straight down hits the plane first. Returns fewer if the plane
  // is covered or out of reach. Adds a mesh collider to the plane if it has none.
  static std::vector<Vec3> GetRandomPointsInMesh(SceneObject* plane, int pointCounts, float height);
};

// Results are in world units. Without a mesh, these log a warning, run the callback and return -1.
class MeshExtend {
 public:
  static float GetArea(const SceneObject* obj, const std::function<void()>& callbackError = {});
  static float AreaOf(const engine::MeshData& mesh, Vec3 scale);
  static float GetVolume(const SceneObject* obj, const std::function<void()>& callbackError = {});
};

}  // namespace Vela::Common

using Vela::Common::MeshExtend;
using Vela::Common::MeshTool;
