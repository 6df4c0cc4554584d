#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/graphics/texture.h"

namespace engine {

// Gives the renderer of its object a material and a mask of its own. While this is enabled, brushes paint the
// mask. The renderer's MaskFrame says where the mask is in the world. The mask is an ordinary texture, so
// other materials can show it too.
class Paintable : public Component {
 public:
  // A stroke that is already painted at the start, between two points (x, z) in the world.
  struct Stroke {
    Vec2 from{}, to{};
    float reach = 0.5f;
    float stripe = 0;  // on a lawn: 0 dark, 1 light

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
  std::shared_ptr<Texture> limit;  // if set, its alpha limits how much paint sticks

  const std::shared_ptr<Texture>& Mask();  // created in OnStart, or when first asked for
  void Clear();                            // back to the start colour
  Counts Count(float threshold = 0.5f);    // for each channel: the number of texels with at least `threshold`

  void OnEnable() override;
  void OnStart() override { Mask(); }
  void OnDisable() override;
  static void Describe(Type<Paintable>& type);

 private:
  std::shared_ptr<Texture> mask_;
};

// Adds a Paintable, or returns the existing one unchanged.
Paintable* MakePaintable(SceneObject* object, std::string slot = "_MainTex", Color startColor = {1, 1, 1, 0});

}  // namespace engine
