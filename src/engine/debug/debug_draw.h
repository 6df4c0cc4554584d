#pragma once

#include "engine/scene/maths.h"

namespace engine {

// Shapes for OnDebugGui, placed in the world and drawn over it. Each call shows its shape for one frame.
// Until the first call this costs nothing.
class DebugDraw {
 public:
  static constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kYellow{1, 0.92f, 0, 1};

  static void Line(Vec3 from, Vec3 to, Color colour);
  static void Box(Vec3 centre, Vec3 size, Color colour);  // along the world's axes
  static void WireBox(Vec3 centre, Vec3 size, Color colour);
  static void WireSphere(Vec3 centre, float radius, Color colour);

  // For the engine.
  static void Start();
  static void BeginFrame();
};

}  // namespace engine
