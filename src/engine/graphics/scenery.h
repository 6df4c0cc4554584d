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

// Draws the plain opaque meshes below its object as one. This suits a garden or a house, where most things
// stand still. A mesh that moves, flashes or is hidden drops out, and from then on is drawn like any other.
// Visible meshes are merged when this is first drawn after being enabled, or after Refresh.
class Scenery : public Component {
 public:
  Scenery();
  ~Scenery() override;

  void Refresh();  // merges new meshes and those that have come to rest; costs a few milliseconds

  // Only for the engine.
  static void UpdateAll();
  static std::span<const Bounds> Changes();  // where shadow casters have changed between the last two updates
  void Cull(const Frustum& frustum);         // selects what DrawSeen draws, until the next call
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
