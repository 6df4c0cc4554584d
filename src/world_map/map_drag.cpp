/*
 * Moves this object over the ground plane y = 0. While the finger holds the map, the shift comes
 * from where its rays meet that plane, and a smoothed speed is kept alongside. After the release,
 * that speed moves the map on and decays, and the wheel and keys feed the same speed.
 */
#include "world_map/map_drag.h"

#include "characters/src_camera_follow_role_move.h"
#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/host/screen.h"
#include "engine/input/input.h"
#include "framework/vela/tools.h"

using engine::Input;

namespace {

constexpr float kRollSeconds = 0.25f;   // once released, the map loses two thirds of its speed in this time
constexpr float kSwingSeconds = 0.05f;  // the map rolls on at the finger's speed, averaged over this time
constexpr float kKeySpeed = 12, kWheelSpeed = 6;
constexpr float kSlowest = 0.02f;

Vec3 GroundAt(Vec2 screenPoint) {
  const engine::Ray ray =
      Ref(engine::Camera::Main())->ScreenToRay(glm::clamp(screenPoint, Vec2(0), engine::Screen::Size()));
  // The distance at which the ray reaches y = 0: from height 10 with a direction.y of -0.5 it is
  // 20.
  return ray.At(-ray.origin.y / ray.direction.y);
}

}  // namespace

DESCRIBED(MapDrag);

void MapDrag::OnLateFrame() {
  const Vec2 finger = Input::PointerPosition();
  if (Input::PointerPressed()) {
    // A press that starts on an interface element doesn't grab the map, even if the finger slides
    // off it later.
    isHeld_ = !Tools::IsPointerOverUIObject(finger);
    speed_ = kZero;
  }
  if (!Input::PointerHeld()) isHeld_ = false;
  const float seconds = Time::FrameSeconds();
  // Dropping the speed here keeps an old roll from resuming later. The test for seconds also
  // protects the division below.
  if (const auto* follow = Need<Src_CameraFollowRoleMove>();
      !follow->isFingerMove || !follow->IsEnabled() || seconds <= 0) {
    speed_ = kZero;
    return;
  }

  Vec3 shift = speed_ * seconds;
  if (isHeld_) {
    // Old ground point minus new one, so the camera's parent moves against the finger.
    shift = Flat(GroundAt(finger - Input::PointerDelta()) - GroundAt(finger));
    speed_ = Lerp(speed_, shift / seconds, seconds / kSwingSeconds);
  } else {
    speed_ *= std::exp(-seconds / kRollSeconds);
    if (!Tools::IsPointerOverUIObject(engine::Screen::Size() * 0.5f))  // no window covers the centre
      speed_.z = Input::Axes().y != 0 ? Input::Axes().y * kKeySpeed : speed_.z + Input::Wheel() * kWheelSpeed;
    if (Length(speed_) < kSlowest) speed_ = kZero;
  }
  if (shift != kZero) Object()->SetPosition(Object()->Position() + shift);
}
