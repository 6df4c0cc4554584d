#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace engine {

class Casters;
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
  void Update();
  void Cull(const Frustum& frustum);
  void List(Sight sight, Casters& casters) const;
  void Draw(Sight sight, const gpu::Buffer& identity);

  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Merged;
  void Merge();
  bool CanMerge(const Renderer& renderer) const;

  std::unique_ptr<Merged> merged_;
};

}  // namespace engine
