#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"

namespace engine {

// Gives the renderer of its object a material and a mask of its own, which brushes paint while it is enabled.
// The mask lies as the renderer's MaskFrame says, and is an ordinary texture that others may show.
class Paintable : public Component {
 public:
  // A stroke that is there from the beginning, between two places (x, z) of the world.
  struct Stroke {
    Vec2 from{}, to{};
    float reach = 0.5f;
    float stripe = 0;  // of a lawn: 0 or 1

    static void Describe(Type<Stroke>& type);
  };
  struct Counts {
    int total = 0;
    int r = 0, g = 0, b = 0, a = 0;
  };

  std::string slot = "_MainTex";
  Color startColor{1, 1, 1, 0};
  int size = 256;  // texels along each side
  std::vector<Stroke> strokes;
  std::shared_ptr<Texture> limit;  // if set, paint holds only as far as its alpha allows

  const std::shared_ptr<Texture>& Mask();  // made when it starts, or when first asked for
  void Clear();                            // back to the start colour
  Counts Count(float threshold = 0.5f);    // texels whose channel is at least that

  void OnEnable() override;
  void OnStart() override { Mask(); }
  void OnDisable() override;
  static void Describe(Type<Paintable>& type);

 private:
  std::shared_ptr<Texture> mask_;
};

// Gives the one that is there already, unchanged.
Paintable* MakePaintable(SceneObject* object, std::string slot = "_MainTex", Color startColor = {1, 1, 1, 0});

}  // namespace engine
