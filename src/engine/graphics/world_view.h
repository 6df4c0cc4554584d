#pragma once

#include <optional>
#include <span>

#include "engine/graphics/draw_pass.h"
#include "engine/graphics/look.h"

namespace engine {

class ShadowMaps;
class Renderer;

// One look at the world: the light's two maps, then all that is lit by them.
struct WorldView {
  DrawView view;
  std::optional<ShadowFit> fit;    // none: no shadows
  std::optional<Vec4> background;  // none: over what is there
  bool hasSky = false;             // behind everything, in place of the background
  float fog = 1;
  std::optional<std::span<Renderer* const>> only;  // instead of the scene
  void (*cover)(const DrawView& view) = nullptr;   // hides parts of the world before they are drawn

  void Draw(ShadowMaps& maps) const;        // into what is bound
  void ReadyLight(ShadowMaps& maps) const;  // for a Draw to come

  static void ForgetShadowMaps();  // else each is drawn again only when something in it has moved
};

}  // namespace engine
