#pragma once

#include "engine/painting/paint_brush.h"

namespace engine {

class Texture;
struct MaskFrame;

// A brush's shape swept from one point to another, and how it changes a mask.
struct Stamp {
  Vec3 from{}, to{};
  BrushShape shape = BrushShape::Sphere;
  Vec3 radii = kOne;
  Quat rotation = kNoRotation;
  float softness = 0;
  Color color;
  float opacity = 1;
  PaintBlend blend = PaintBlend::Over;

  Bounds Reach() const;
  void Onto(Texture& mask, const MaskFrame& frame, const Texture* limit) const;
};

}  // namespace engine
