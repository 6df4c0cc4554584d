#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/project.h"

namespace engine {

enum class PaintBlend {
  Over,     // blends in the colour; alpha rises
  Replace,  // replaces all four channels
  Erase,    // alpha falls
  Mow,      // alpha rises, and green stores the direction of the brush's first pass
};
DESCRIBED_ENUM(PaintBlend, Over, Replace, Erase, Mow)

enum class BrushShape { Sphere, Box };
DESCRIBED_ENUM(BrushShape, Sphere, Box)

// Paints every enabled Paintable within reach. The cost of a dab depends on its own area, not on the size of
// the surface.
class PaintBrush : public Component {
 public:
  BrushShape shape = BrushShape::Sphere;
  float radius = 0.5f;    // for a box, half its side
  Vec3 scale = kOne;      // stretches the radius along each axis; the object's own scale doesn't count
  float angle = 0;        // degrees, anticlockwise seen from above
  float softness = 0.2f;  // width of the edge, as a share of the radius
  Color color;
  float opacity = 1;
  PaintBlend blend = PaintBlend::Over;
  LayerMask layers = kAllLayers;

  // `rotation` turns a box; a sphere only uses `angle`.
  void Hit(Vec3 position, Quat rotation = kNoRotation) { HitLine(position, position, rotation); }
  // Paints everything between the two points, or a single dab if they are equal.
  void HitLine(Vec3 from, Vec3 to, Quat rotation = kNoRotation);
  void CopySettings(const PaintBrush& other);

  void OnWake() override { ReadLayerNames(); }
  static void Describe(Type<PaintBrush>& type);

 private:
  void ReadLayerNames();

  std::vector<std::string> layerNames_;  // layer names as read from a file; moved into `layers` at first use
  std::optional<Vec3> lastHit_;
  float stripe_ = 0;
};

}  // namespace engine
