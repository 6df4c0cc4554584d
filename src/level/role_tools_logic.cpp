/*
 * Tweens the bag group to a multiple of its initial scale, first killing its tweens still running.
 */
#include "level/role_tools_logic.h"

#include "engine/routines/tween.h"

namespace {
constexpr float kBagScaleSeconds = 0.2f;
}

void RoleToolsLogic::ScaleBag(float scaleRatio) {
  if (!bagGroupTrans) return;
  engine::KillTweens(bagGroupTrans.Get());
  engine::Tween::Scale(bagGroupTrans, initLocalBagGroupScale * scaleRatio, kBagScaleSeconds);
}
