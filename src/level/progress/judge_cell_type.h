#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

enum class EPointType { Circular, Rectangle };
DESCRIBED_ENUM(EPointType, Circular, Rectangle)

// Shows designers the area in which a tool does its work, while the debug switch is on. The game itself
// doesn't use these values.
class JudgeCellType : public Component {
 public:
  EnumGameStepType stepType = EnumGameStepType::割草_草坪;
  float radius = 1;
  Vec2 rectangleSize{1, 1};
  EPointType pointType = EPointType::Circular;

  static void Describe(Type<JudgeCellType>& type);
  void OnDebugGui() override;
};
