#pragma once

#include <functional>

#include "framework/engine_names.h"

namespace engine {
class Renderer;
}

// What stands around those whose picture is taken, and may hide them.
class Sight {
 public:
  void Note(Vec3 around, const std::function<bool(const SceneObject*)>& isLeftOut);
  bool IsHidden(Vec3 point, Vec3 lens) const;
  // By something slender behind it, such as a lamp, which then seems to grow out of a head.
  bool IsCrowned(Vec3 head, Vec3 lens) const;
  // Whole things, such as a plant with its pot, that hide the point or stand on it. Never house, wall or
  // hedge.
  std::vector<SceneObject*> ThingsBefore(Vec3 point, Vec3 lens) const;

 private:
  struct Thing {
    const engine::Renderer* renderer;
    Bounds box;
    std::vector<Bounds> parts;  // of a large one

    bool IsMetBy(Vec3 from, Vec3 to) const;
  };
  std::vector<Thing> things_;
};
