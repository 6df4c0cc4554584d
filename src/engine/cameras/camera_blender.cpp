/*
 * Moves each real camera to the view of its group's leading virtual camera. Run asks for the
 * leader, lets ChangeLeader prepare a blend if it is a new one, and mixes the old view into the
 * new one until the time is up. shown_ keeps the last view, from which an interrupted blend goes
 * on.
 */
#include "engine/cameras/camera_blender.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/routines/ease.h"
#include "engine/scene/active_list.h"
#include "engine/scene/time.h"

namespace engine {
namespace {
// Frame times add up with rounding errors. A sum of 0.4999999 ends a blend of 0.5 s now and not a
// frame later.
constexpr double kClockSlack = 1e-6;

float WayOf(const CameraBlend& blend, float t) {
  switch (blend.style) {
    case BlendStyle::Cut:
      return 1;
    case BlendStyle::EaseInOut:
      return Eased(Ease::InOutSine, t);
    case BlendStyle::EaseIn:
      return Eased(Ease::InSine, t);
    case BlendStyle::EaseOut:
      return Eased(Ease::OutSine, t);
    case BlendStyle::HardIn:
      return Eased(Ease::InQuad, t);
    case BlendStyle::HardOut:
      return Eased(Ease::OutQuad, t);
    case BlendStyle::Linear:
      break;
    case BlendStyle::Custom:
      return blend.curve.IsEmpty() ? t : blend.curve.At(t).x;
  }
  return t;
}

// Blends each angle by itself, so that the horizon stays level between two views that look down.
Quat MixDirections(Quat from, Quat to, float share) {
  const Vec3 a = ToEuler(from), b = ToEuler(to);
  return Euler(a + Vec3(DeltaAngle(a.x, b.x), DeltaAngle(a.y, b.y), DeltaAngle(a.z, b.z)) * share);
}

Shot Mix(const Shot& from, const Shot& to, float share) {
  // A custom curve can leave the range 0 to 1; the clamp then keeps the rotation between both
  // views.
  return {Lerp(from.position, to.position, share), MixDirections(from.rotation, to.rotation, Clamp01(share)),
          Lerp(from.fieldOfView, to.fieldOfView, share)};
}

}  // namespace

void CameraBlend::Describe(Type<CameraBlend>& type) {
  type.Fields<&CameraBlend::style, &CameraBlend::seconds, &CameraBlend::curve>();
}

void CameraBlender::Describe(Type<CameraBlender>& type) {
  type.Fields<&CameraBlender::defaultBlend, &CameraBlender::group>();
}

void CameraBlender::OnEnable() { ActiveList<CameraBlender>::Add(this); }

void CameraBlender::OnDisable() {
  ActiveList<CameraBlender>::Remove(this);
  leader_ = former_ = nullptr;
  // After enabling, the first leader is shown without a blend from an outdated view.
  hasShown_ = blending_ = false;
}

void CameraBlender::RunAll() {
  for (CameraBlender* blender : ActiveList<CameraBlender>::All()) {
    if (Camera* camera = blender->Get<Camera>()) blender->Run(*camera);
  }
}

void CameraBlender::ChangeLeader(VirtualCamera* leader) {
  // If a blend is interrupted, the next one starts from the current view.
  former_ = blending_ ? nullptr : leader_;
  // Still the view of the last frame, because Run calls this before it sets shown_.
  from_ = shown_;
  leader_ = leader;
  // A copy, so that changing defaultBlend doesn't disturb a running blend.
  blend_ = defaultBlend;
  time_ = 0;
  blending_ = hasShown_ && blend_.style != BlendStyle::Cut;
}

void CameraBlender::Run(Camera& camera) {
  VirtualCamera* leader = VirtualCamera::Leader(group);
  if (!leader) return;
  if (leader != leader_) ChangeLeader(leader);
  shown_ = leader->FollowTargets();
  hasShown_ = true;
  if (blending_) {
    time_ += Time::FrameSeconds();
    // With 0 seconds this is false at once, so the division below never has a zero divisor. Frames
    // of 0.1 s in a blend of 0.5 s start at t = 0.2.
    blending_ = time_ + kClockSlack < blend_.seconds;
  }
  if (blending_) {
    // After an interruption former_ is empty, and from_ stays the fixed view where the last blend
    // stopped.
    if (former_) from_ = former_->FollowTargets();
    shown_ = Mix(from_, shown_, WayOf(blend_, static_cast<float>(time_ / blend_.seconds)));
  }
  Object()->SetPosition(shown_.position);
  Object()->SetRotation(shown_.rotation);
  camera.fieldOfView = shown_.fieldOfView;
}

}  // namespace engine

DESCRIBED(engine::CameraBlend);
DESCRIBED(engine::CameraBlender);
