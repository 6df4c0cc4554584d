#include "level/role_tools_logic.h"

#include "engine/routines/tween.h"

namespace {
constexpr float kBagScaleSeconds = 0.2f;
}

void RoleToolsLogic::ScaleBag(float scaleRatio) {
  if (!backGroup) return;
  engine::KillTweens(backGroup.Get());
  engine::Tween::Scale(backGroup, backGroupScale * scaleRatio, kBagScaleSeconds);
}
