#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "framework/engine_names.h"

namespace engine {
class Camera;
}

// Finds things that appear or vanish from one frame to the next although the camera hasn't cut. It works with
// the meshes in the main camera's view, so nothing has to be drawn.
class Continuity {
 public:
  struct Jump {
    float share = 0;  // of the view
    std::string what;
  };
  Jump Look();  // returns what has jumped since the last call

 private:
  struct Thing {
    std::string path;
    engine::SharedMesh mesh;
    std::vector<engine::Mat4> pose;  // the matrices of its bones, or its own matrix
    Bounds box;
    float opacity = 1;
  };
  struct Lens {
    Vec3 position{};
    Quat rotation{};
  };
  struct Hit {
    float distance = INFINITY;
    const Thing* thing = nullptr;
  };

  static std::map<const engine::Renderer*, Thing> WhatIsDrawn(const engine::Camera& camera);
  static Hit Nearest(const std::vector<const Thing*>& things, const engine::Ray& ray,
                     float within = INFINITY);

  std::map<const engine::Renderer*, Thing> things_;
  Lens lens_;
};
