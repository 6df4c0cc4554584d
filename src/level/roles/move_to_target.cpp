/*
 * Moves its object towards a target's current position in each frame and reports when it is close.
 */
#include "level/roles/move_to_target.h"

void MoveToTarget::StartMove(SceneObject* target, float speed, float stopDistance,
                             std::function<void()> arrived) {
  TargetTrans = target;
  MoveSpeed = speed;
  StopDistance = stopDistance;
  callback = std::move(arrived);
  isMoving = true;
}

void MoveToTarget::OnFrame() {
  if (!isMoving || !TargetTrans) return;
  t += MoveSpeed * Time::FrameSeconds();
  const Vec3 target = TargetTrans->Position();
  // With MoveSpeed 2 and frames of 0.1 s, t is 0.2, then 0.4, which leaves 80%, then 48% of the
  // way.
  Object()->SetPosition(Lerp(Object()->Position(), target, Clamp01(t)));
  if (callback && Distance(Object()->Position(), target) < StopDistance) callback();
}
