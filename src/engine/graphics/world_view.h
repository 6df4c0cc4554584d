#pragma once

#include <optional>
#include <span>

#include "engine/graphics/draw_pass.h"
#include "engine/graphics/look.h"

namespace engine {

class ShadowMaps;
class Renderer;

// One view of the world: draws its shadow maps, then everything that is shaded with them.
struct WorldView {
  DrawView view;
  std::optional<ShadowFit> fit;    // empty: no shadows
  std::optional<Vec4> background;  // empty: draws over the existing picture
  bool drawsSky = false;           // behind everything, instead of `background`
  float fog = 1;
  std::optional<std::span<Renderer* const>> only;  // draws only these instead of the scene
  void (*cover)(const DrawView& view) = nullptr;   // called first: writes the depth of what hides the world

  void Draw(ShadowMaps& maps) const;        // into the current render target
  void ReadyLight(ShadowMaps& maps) const;  // prepares the maps for a later Draw

  static void ForgetShadowMaps();  // for tests: all maps are redrawn, even where nothing has moved
};

}  // namespace engine
