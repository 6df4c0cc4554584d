/*
 * Works out the view of a virtual camera. Enabled cameras are in an active list, where Leader
 * finds the one for a group. FollowTargets moves the camera's object after its targets and keeps
 * the shot for the rest of the frame, so a second call neither moves nor damps it again.
 */
#include "engine/cameras/virtual_camera.h"

#include "engine/assets/describe.h"
#include "engine/cameras/camera_bounds.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/scene/active_list.h"
#include "engine/scene/time.h"

namespace engine {

namespace {

// The real camera widens its field of view on tall screens. This undoes part of that, or all if `share` is 1.
float Narrowed(float fieldOfView, float share) {
  const Vec2 screen = Screen::Size();
  const float taller = Camera::kNarrowestAspect * screen.y / std::max(screen.x, 1.f);
  if (share == 0 || taller <= 1) return fieldOfView;
  // Scales the tangent, since that is what the height of the view grows with. If `taller` is 2 and
  // `share` is 1, 60 degrees become about 32.
  return 2 * glm::degrees(std::atan(std::tan(glm::radians(fieldOfView / 2)) * std::pow(taller, -share)));
}

}  // namespace

void VirtualCamera::Describe(Type<VirtualCamera>& type) {
  type.Fields<&VirtualCamera::fieldOfView, &VirtualCamera::follow, &VirtualCamera::offset,
              &VirtualCamera::lookAt, &VirtualCamera::lookOffset, &VirtualCamera::damping,
              &VirtualCamera::group, &VirtualCamera::fillsTall>();
}

void VirtualCamera::OnEnable() { ActiveList<VirtualCamera>::Add(this); }

void VirtualCamera::OnDisable() { ActiveList<VirtualCamera>::Remove(this); }

float VirtualCamera::HalfWidthAt(float depth) const {
  // With 90 degrees and no narrowing, a depth of 10 gives a half height of 10 * tan(45°) = 10.
  const float halfHeight = depth * std::tan(glm::radians(Narrowed(fieldOfView, fillsTall) / 2));
  return halfHeight * Camera::kNarrowestAspect;
}

VirtualCamera* VirtualCamera::Leader(std::string_view group) {
  const std::vector<VirtualCamera*>& active = ActiveList<VirtualCamera>::All();
  const auto last = std::find_if(active.rbegin(), active.rend(),
                                 [&](const VirtualCamera* camera) { return camera->group == group; });
  return last == active.rend() ? nullptr : *last;
}

Shot VirtualCamera::FollowTargets() {
  const int64_t frame = Time::FrameCount();
  if (placedInFrame_ == frame) return shot_;
  // If this camera wasn't in use in the last frame, it jumps straight to its position.
  const bool lags = damping > 0 && placedInFrame_ == frame - 1;
  placedInFrame_ = frame;
  // The exponential makes the lag independent of the frame rate. With a damping of 0.5, a frame of
  // 0.1 s covers 18% of the way, as do two frames of 0.05 s.
  const float share = lags ? 1 - std::exp(-Time::FrameSeconds() / damping) : 1;

  SceneObject* object = Object();
  if (follow) {
    // The offset is left out of the damped point, so a change to it takes effect at once.
    followed_ = Lerp(followed_, follow->Position(), share);
    object->SetPosition(followed_ + offset);
  }
  if (lookAt) {
    seen_ = Lerp(seen_, lookAt->Position(), share);
    // Comes after the move, because the direction depends on where the object stands.
    object->LookAt(seen_ + lookOffset);
  }
  shot_ = {object->Position(), object->Rotation(), Narrowed(fieldOfView, fillsTall)};
  // Limits only the returned shot. The object stays outside the box, and the rotation is the one
  // seen from there.
  if (const CameraBounds* bounds = Get<CameraBounds>(); bounds && bounds->IsEnabled())
    shot_.position = glm::clamp(shot_.position, bounds->min, bounds->max);
  return shot_;
}

}  // namespace engine

DESCRIBED(engine::VirtualCamera);
