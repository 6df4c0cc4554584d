// Measures of meshes, for the set-up of a level or a house.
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
  // Fits the target's box collider, old or new, around all that it and its descendants draw, and gives that
  // box. It is measured unturned at the origin, but with the scale left in. `isActive` skips what is hidden.
  static Bounds SpownCollider(SceneObject* target, bool isActive = false);

  // Points at `height` from which a ray straight down meets the plane first. Fewer than asked for when the
  // plane is covered or out of reach.
  static std::vector<Vec3> GetRandomPointsInMesh(SceneObject* plane, int pointCounts, float height);
};

// In world units. Without a mesh: a warning, the callback, and -1.
class MeshExtend {
 public:
  static float GetArea(const SceneObject* obj, const std::function<void()>& callbackError = {});
  static float AreaOf(const engine::MeshData& mesh, Vec3 scale);
  static float GetVolume(const SceneObject* obj, const std::function<void()>& callbackError = {});
};

}  // namespace Vela::Common

using Vela::Common::MeshExtend;
using Vela::Common::MeshTool;
