#pragma once

#include "engine/graphics/renderer.h"

namespace engine {

struct DrawView;

// Tufts of grass that sway in the wind, all over the box of the mesh on the same object. That mesh's material
// (Lawn or Surface) says how they look:
//   the mask              cut where alpha is 1 (green: stripes); with GROWS, grass only where alpha is 1
//   "_CutAll", "_GrowAll"  "_CutAll" 0 cuts all grass, "_GrowAll" 1 grows all of it
//   "_TerrainMask"        bare where green is 0; covers the square around the mesh or, with UVSCALE, the mesh
//   "_GrassRoot", "_GrassLong", "_GrassTip", "_GrassHeight", "_GrassWidth", "_GrassLean"
//                         override the "grass" values in light.json
class ShellGrass : public Component {
 public:
  static constexpr int kFullShellCount = 10;

  int shellCount = kFullShellCount;  // density; 5 draws half of the tufts
  int tufts = 128;                   // along the longer side, at full density
  Ref<Renderer> paintedOn;           // if set, this renderer's mask decides where the grass is cut or grown

  static void DrawAll(const DrawView& view);

  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<ShellGrass>& type);

 private:
  void Draw(const Renderer& renderer, const DrawView& view) const;
};

}  // namespace engine
