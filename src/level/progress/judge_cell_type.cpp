/*
 * Outlines a component's circle or rectangle in red at its object's position, where a circle
 * ignores stepType and a rectangle needs it to choose between standing upright and lying flat.
 */
#include "level/progress/judge_cell_type.h"

#include "engine/assets/describe.h"
#include "engine/debug/debug_draw.h"
#include "state/game_config.h"

using engine::DebugDraw;

namespace {
constexpr float kThickness = 0.1f;
}

void JudgeCellType::OnDebugGui() {
  if (!GameConfig::IsDebugOpen()) return;
  const Vec3 place = Object()->Position();
  if (pointType == EPointType::Circular) {
    DebugDraw::WireSphere(place, radius, DebugDraw::kRed);
  } else if (stepType == EnumGameStepType::割草_草墙) {
    DebugDraw::WireBox(place, {rectangleSize, kThickness}, DebugDraw::kRed);
  } else if (stepType == EnumGameStepType::割草_草坪) {
    // rectangleSize.y runs along z here, not upwards, so {2, 3} gives the box {2, 0.1, 3}.
    DebugDraw::WireBox(place, {rectangleSize.x, kThickness, rectangleSize.y}, DebugDraw::kRed);
  }
}

void JudgeCellType::Describe(Type<JudgeCellType>& type) {
  type.Fields<&JudgeCellType::stepType, &JudgeCellType::radius, &JudgeCellType::rectangleSize,
              &JudgeCellType::pointType>();
}
DESCRIBED(JudgeCellType);
