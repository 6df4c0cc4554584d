#pragma once

#include <glm/glm.hpp>

#include <memory>

namespace engine {
class Mesh;
}

namespace engine::physics {

// A sphere is a capsule as high as it is wide.
enum class ShapeKind { Box, Capsule, Hull, Triangles };

// A collider's shape in world units, without its position. Its centre is the centre of its bounding box.
struct ShapeSize {
  ShapeKind kind = ShapeKind::Box;
  glm::vec3 halfSize{};  // a capsule stands upright: x and z are its radius
  std::shared_ptr<const Mesh> mesh;
  glm::vec3 meshScale{1};

  // Ignores rounding errors, because the last digits of an accumulated scale vary as its object turns.
  bool IsNearly(const ShapeSize& other) const {
    constexpr float kWaver = 2e-5f;
    return kind == other.kind && mesh == other.mesh &&
           glm::distance(halfSize, other.halfSize) <= kWaver * glm::length(halfSize) &&
           glm::distance(meshScale, other.meshScale) <= kWaver * glm::length(meshScale);
  }
};

}  // namespace engine::physics
