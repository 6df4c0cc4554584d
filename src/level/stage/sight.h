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
  // By a lamp or a plant behind it, which then seems to grow out of the head.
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
  void NoteSlender(const engine::Renderer& part, const Bounds& box);

  std::vector<Thing> things_;
  std::vector<Bounds> slender_;  // alone, or the top of something larger
};
