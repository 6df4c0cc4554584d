#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/project.h"

namespace engine {

enum class PaintBlend {
  Over,     // lays the colour on; alpha rises
  Replace,  // all four channels
  Erase,    // alpha falls
  Mow,      // alpha rises, and green keeps the direction in which the brush first came by
};
DESCRIBED_ENUM(PaintBlend, Over, Replace, Erase, Mow)

enum class BrushShape { Sphere, Box };
DESCRIBED_ENUM(BrushShape, Sphere, Box)

// Paints every enabled Paintable within reach. A dab costs by its own area, whatever the size of the surface.
class PaintBrush : public Component {
 public:
  BrushShape shape = BrushShape::Sphere;
  float radius = 0.5f;    // of a box: half its side
  Vec3 scale = kOne;      // of the radius along each axis; the object's own scale doesn't count
  float angle = 0;        // the world is turned by this about y before `scale` holds, as in the cell grids
  float softness = 0.2f;  // width of the edge, as a share of the radius
  Color color;
  float opacity = 1;
  PaintBlend blend = PaintBlend::Over;
  LayerMask layers = kAllLayers;

  // The rotation turns a box; a sphere goes by `angle` alone.
  void Hit(Vec3 position, Quat rotation = kNoRotation) { HitLine(position, position, rotation); }
  void HitLine(Vec3 from, Vec3 to, Quat rotation = kNoRotation);  // without gaps; equal ends give one dab
  void CopySettings(const PaintBrush& other);

  void OnWake() override { ReadLayerNames(); }
  static void Describe(Type<PaintBrush>& type);

 private:
  void ReadLayerNames();

  std::vector<std::string> layerNames_;  // how a file names the layers; used up on waking
  std::optional<Vec3> lastHit_;
  float stripe_ = 0;
};

}  // namespace engine
