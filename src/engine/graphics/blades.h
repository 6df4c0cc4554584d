#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/gpu.h"
#include "engine/scene/component.h"

namespace engine {

class Material;
struct DrawView;

struct BladeBuffers {
  gpu::Buffer blades, indices{gpu::Buffer::Kind::Indices};
  gpu::VertexArray array;
};

// Single blades of grass. The GPU shapes each one from its root and lean, and sways it in the wind. After a
// cut, only the cut blades are uploaded again.
class Blades : public Component {
 public:
  struct Blade {
    Vec3 root{};  // in the world
    float stands = 1;
    Vec3 lean{};  // at right angles to `up`, length 1
  };

  Vec3 up = kUp, downwind = kRight;
  float bladeWidth = 0.09f, bladeHeight = 0.42f;
  std::shared_ptr<Material> material;  // may be null; uses "_Color", "_GrassRoot" and "_GrassTip"

  void Grow(std::vector<Blade> blades);  // replaces the existing ones
  void Cut(size_t blade);
  const std::vector<Blade>& All() const { return blades_; }

  static void DrawAll(const DrawView& view);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Draw(const DrawView& view);

  std::vector<Blade> blades_;
  Bounds bounds_{};
  std::vector<size_t> cut_;  // indices of cut blades that must still be uploaded
  gpu::Held<BladeBuffers> buffers_;
};

}  // namespace engine
