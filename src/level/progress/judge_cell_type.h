#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

enum class EPointType { Circular, Rectangle };
DESCRIBED_ENUM(EPointType, Circular, Rectangle)

// Shows a designer the shape that a tool marks, while the debug switch is on. The game doesn't read it.
class JudgeCellType : public Component {
 public:
  EnumGameStepType stepType = EnumGameStepType::割草_草坪;
  float radius = 1;
  Vec2 rectangleSize{1, 1};
  EPointType pointType = EPointType::Circular;

  static void Describe(Type<JudgeCellType>& type);
  void OnDebugGui() override;
};
