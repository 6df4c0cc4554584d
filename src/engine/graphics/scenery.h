#pragma once

#include <memory>
#include <span>

#include "engine/scene/component.h"
#include "engine/scene/maths.h"

namespace engine {

class Frustum;
class Renderer;
enum Sight : uint8_t;
namespace gpu {
class Buffer;
}

// Draws the plain solid meshes below its object as one, for a garden or a house that mostly stands still.
// Nothing else changes for them: one that moves, hides, flashes or is destroyed drops out and is drawn as any
// other. It merges what is shown when it is first drawn after coming on, or after Refresh.
class Scenery : public Component {
 public:
  Scenery();
  ~Scenery() override;

  void Refresh();  // takes in what has come or come to rest since; costs a few milliseconds

  // For the drawing.
  static void UpdateAll();
  static std::span<const Bounds> Changes();  // where casters came or went between the last two updates
  void Cull(const Frustum& frustum);
  void DrawSeen(const gpu::Buffer& identity);
  void DrawCasters(Sight light, const Frustum& box, const gpu::Buffer& identity);

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Merged;
  void Merge();
  void Dissolve();
  void Update();
  bool CanMerge(const Renderer& renderer) const;

  std::unique_ptr<Merged> merged_;
};

}  // namespace engine
