/*
 * Moves the demo's trees and cameras. The components here don't call each other; each works from
 * its own callbacks and fields. Trees get random swing values once at the start and then follow a
 * sine of the game time. The cameras read the input directly, and CamHolder carries the wheel from
 * its frames over to its physics steps.
 */
#include "demo/art/demo_scenery.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"

using engine::Input;

namespace {
constexpr float kDegreesPerPixel = 0.2f;
// Degrees. The limits keep the camera above its target but short of looking straight down, where
// yaw would only spin the picture.
constexpr float kLowestPitch = 5, kHighestPitch = 80;
// Degrees; a perspective view can't be drawn at 0 or 180.
constexpr float kNarrowestView = 1, kWidestView = 179;
}  // namespace

void TreeSwinger::Describe(Type<TreeSwinger>& type) {
  type.Fields<&TreeSwinger::swingSpeedX, &TreeSwinger::swingSpeedRandomnessX, &TreeSwinger::swingSpeedY,
              &TreeSwinger::swingSpeedRandomnessY, &TreeSwinger::swingMaxAngleX,
              &TreeSwinger::swingMaxAngleRandomnessX, &TreeSwinger::swingMaxAngleY,
              &TreeSwinger::swingMaxAngleRandomnessY, &TreeSwinger::direction,
              &TreeSwinger::directionRandomness, &TreeSwinger::enableYAxisSwinging>();
}
DESCRIBED(TreeSwinger);

SwingingTree TreeSwinger::RandomSwing(SceneObject* tree) const {
  // A middle of 10 and a reach of 3 give a value from 7 to 13.
  const auto around = [](float middle, float reach) { return middle + Random::Range(-reach, reach); };
  return {tree,
          around(swingSpeedX, swingSpeedRandomnessX),
          around(swingSpeedY, swingSpeedRandomnessY),
          around(swingMaxAngleX, swingMaxAngleRandomnessX),
          around(swingMaxAngleY, swingMaxAngleRandomnessY),
          around(direction, directionRandomness)};
}

void TreeSwinger::OnStart() {
  for (SceneObject* tree : Object()->Children()) trees.push_back(RandomSwing(tree));
}

void TreeSwinger::OnFrame() {
  for (const SwingingTree& one : trees) {
    // The speed is in radians per second: at 2, a full swing takes about 3.14 seconds. Without the
    // yaw swing, the tree keeps its random direction.
    const float yaw =
        enableYAxisSwinging ? one.maxAngleY * std::sin(Time::Game() * one.speedY) : one.direction;
    if (one.tree) one.tree->SetEulerAngles({one.maxAngleX * std::sin(Time::Game() * one.speedX), yaw, 0});
  }
}

void CamController::Describe(Type<CamController>& type) {
  type.Fields<&CamController::speed, &CamController::rotSpeed>();
}
DESCRIBED(CamController);

void CamController::OnFrame() {
  // In the object's own axes, forward input goes along +x and right along -z.
  currentPosition = Vec3(Input::Axes().y, 0, -Input::Axes().x) * (speed * Time::FrameSeconds());
  Object()->SetPosition(Object()->Position() + Object()->Rotation() * currentPosition);
  // Each key counts as 0 or 1, so holding both cancels out and skips the turn.
  if (const int direction = Input::KeyHeld("q") - Input::KeyHeld("e"))
    Object()->SetRotation(Object()->Rotation() * Euler(0, direction * rotSpeed * Time::FrameSeconds(), 0));
}

void CamHolder::Describe(Type<CamHolder>& type) {
  type.Fields<&CamHolder::cam_target, &CamHolder::smooth, &CamHolder::zoomSpeed, &CamHolder::cam>();
}
DESCRIBED(CamHolder);

// Added up, because several frames can pass between two physics steps.
void CamHolder::OnFrame() { wheel_ += Input::Wheel(); }

void CamHolder::OnPhysicsStep() {
  // Only the sign of the wheel counts, so a fast scroll zooms no further in one step than a slow
  // one.
  const float zoom = glm::sign(wheel_) * zoomSpeed * Time::StepSeconds();
  wheel_ = 0;
  if (!cam_target) return;
  // Covers a share of the remaining distance: a smooth of 5 and a step of 0.02 seconds give a
  // tenth per step.
  Object()->SetPosition(Lerp(Object()->Position(), cam_target->Position(), smooth * Time::StepSeconds()));
  cam->fieldOfView = std::clamp(cam->fieldOfView - zoom, kNarrowestView, kWidestView);
}

void FreeLookCamera::Describe(Type<FreeLookCamera>& type) {
  type.Fields<&FreeLookCamera::follow, &FreeLookCamera::distance, &FreeLookCamera::pitch,
              &FreeLookCamera::yaw>();
}
DESCRIBED(FreeLookCamera);

void FreeLookCamera::OnLateFrame() {
  if (!follow) return;
  if (Input::PointerHeld()) {
    yaw += Input::PointerDelta().x * kDegreesPerPixel;
    pitch = std::clamp(pitch - Input::PointerDelta().y * kDegreesPerPixel, kLowestPitch, kHighestPitch);
  }
  Object()->SetEulerAngles({pitch, yaw, 0});
  // Needs the rotation set just above, since Forward depends on it; the target then lies straight
  // ahead at `distance`.
  Object()->SetPosition(follow->Position() - Object()->Forward() * distance);
}

void GroundController::Describe(Type<GroundController>& type) {
  type.Fields<&GroundController::GlobalLand, &GroundController::GlobalWater,
              &GroundController::TempIslands>();
}
DESCRIBED(GroundController);
