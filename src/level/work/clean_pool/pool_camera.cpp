#include "level/work/clean_pool/pool_camera.h"

#include "engine/assets/describe.h"
#include "engine/cameras/virtual_camera.h"

namespace {

constexpr float kAspect = 9 / 16.f;  // width / height of the area that every screen shows
constexpr float kMargin = 1.3f;      // free space beside the worker and beside the cleaner's head
// Along z, the camera only moves this share of the way to the middle between the cleaner's head and the
// worker, or the finish button would hide the head.
constexpr float kShareAlong = 0.48f;
constexpr float kFurthest = 28.5f;  // from further away, a tall screen shows too much for the shadow cache

}  // namespace

void PoolCamera::Describe(Type<PoolCamera>& type) { type.Fields<&PoolCamera::worker_>(); }
DESCRIBED(PoolCamera);

void PoolCamera::OnWake() {
  camera_ = Need<engine::VirtualCamera>();
  offset_ = camera_->offset;
  lookOffset_ = camera_->lookOffset;
}

void PoolCamera::OnEnable() { Approach(1); }

// Changes the offsets as smoothly as the camera follows the cleaner's head.
void PoolCamera::OnLateFrame() { Approach(1 - std::exp(-Time::FrameSeconds() / camera_->damping)); }

void PoolCamera::Approach(float share) {
  if (!camera_->follow) return;
  Vec3 toMiddle = Flat(worker_->Position() - camera_->follow->Position()) / 2.f;
  const Vec3 back = Normalise(offset_);
  const float widthPerDepth = std::tan(glm::radians(camera_->fieldOfView / 2)) * kAspect;
  const float needed = (std::abs(toMiddle.x) + kMargin) / widthPerDepth;
  const float distance = std::clamp(needed, Length(offset_), kFurthest);
  // The view is narrower near the camera, so the camera moves towards the nearer of the two, head or worker.
  toMiddle.x *= 1 + glm::dot(toMiddle, back) / distance;
  toMiddle.z *= kShareAlong;
  camera_->offset = Lerp(camera_->offset, toMiddle + back * distance, share);
  camera_->lookOffset = Lerp(camera_->lookOffset, toMiddle + lookOffset_, share);
}
