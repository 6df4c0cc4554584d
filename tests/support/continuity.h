#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "framework/engine_names.h"

namespace engine {
class Camera;
}

// What comes into the picture, or goes from it, from one frame to the next while the camera hasn't cut. It
// goes by the shapes of what the main camera draws, so it needs no picture.
class Continuity {
 public:
  struct Jump {
    float share = 0;  // of the picture
    std::string what;
  };
  Jump Look();  // since the last call

 private:
  struct Thing {
    std::string path;
    engine::SharedMesh mesh;
    std::vector<engine::Mat4> pose;  // of its bones, or of itself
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
