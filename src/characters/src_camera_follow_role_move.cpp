/*
 * Places its object at a fixed offset from the target, or at the main camera's position while
 * isFingerMove is set. When that flag goes off, the object glides back before it follows again.
 */
#include "characters/src_camera_follow_role_move.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/routines/tween.h"

namespace {

constexpr float kGlideBackSeconds = 2;

}  // namespace

void Src_CameraFollowRoleMove::OnStart() {
  mainCamera_ = engine::Camera::Main();
  initPos = Object()->Position();
  offset = initPos - initReadObj->Position();
  lastFingerState = isFingerMove;
}

void Src_CameraFollowRoleMove::OnFrame() {
  // Stores the new flag and returns the previous one, so BackCamera runs only in the first frame
  // after the finger movement ends.
  const bool fingerMoved = std::exchange(lastFingerState, isFingerMove);
  if (isFingerMove) {
    const Vec3 there = mainCamera_->Object()->Position();
    if (!engine::SamePosition(Object()->Position(), there)) Object()->SetPosition(there);
    return;
  }
  if (fingerMoved) BackCamera();
  if (canFollow) Object()->SetPosition(FollowPoint());
}

Vec3 Src_CameraFollowRoleMove::FollowPoint() const {
  const Vec3 behind = targetObj->Position() + offset;
  return {initPos.x, behind.y, behind.z};
}

void Src_CameraFollowRoleMove::BackCamera() {
  // Otherwise OnFrame would set the position during the glide and override the tween.
  canFollow = false;
  engine::KillTweens(Object());
  engine::Tween::Move(Object(), FollowPoint(), kGlideBackSeconds).OnComplete([self = Ref(this)] {
    if (self) self->canFollow = true;
  });
}

void Src_CameraFollowRoleMove::Describe(Type<Src_CameraFollowRoleMove>& type) {
  type.Fields<&Src_CameraFollowRoleMove::isFingerMove, &Src_CameraFollowRoleMove::initReadObj,
              &Src_CameraFollowRoleMove::targetObj>();
}
DESCRIBED(Src_CameraFollowRoleMove);
