/*
 * Registers four fields by name, so that stored data which names them can fill in the type.
 */
#include "level/judge_cell_type.h"

#include "engine/assets/describe.h"

void JudgeCellType::Describe(Type<JudgeCellType>& type) {
  type.Field("stepType", &JudgeCellType::stepType);
  type.Field("radius", &JudgeCellType::radius);
  type.Field("rectangleSize", &JudgeCellType::rectangleSize);
  type.Field("pointType", &JudgeCellType::pointType);
}
DESCRIBED(JudgeCellType);
