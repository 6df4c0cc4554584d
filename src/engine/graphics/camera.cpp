/*
 * Converts between world space and screen pixels, and builds the view and projection matrices.
 * HalfSizeAt gives half the extent of the view at a depth, and the projection, both point
 * conversions and the rays rest on it, so what is drawn and what is pointed at agree. Enabled
 * cameras register in a shared list, which Main searches by tag.
 */
#include "engine/graphics/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/scene/active_list.h"

namespace engine {
Camera* Camera::Main() {
  for (Camera* camera : All()) {
    if (camera->Object()->tag == "MainCamera") return camera;
  }
  return nullptr;
}

const std::vector<Camera*>& Camera::All() { return ActiveList<Camera>::All(); }

Vec2 Camera::PixelSize() const {
  // At least 1 pixel each way, so that the aspect and the conversions never divide by zero.
  return glm::max(targetTexture ? Vec2(targetTexture->Size()) : Screen::Size(), 1.f);
}

Vec2 Camera::HalfSizeAt(float depth) const {
  const Vec2 pixels = PixelSize();
  const float aspect = pixels.x / pixels.y;
  // With a field of view of 40 at depth 1, half the height is tan 20° = 0.364. At an aspect of
  // 0.45 it grows by 0.5625 / 0.45 = 1.25 to 0.455, and half the width is 0.205, just as at 9:16.
  const float halfHeight =
      orthographic ? orthographicSize
                   : depth * std::tan(fieldOfView * kDegToRad / 2) * std::max(1.f, kNarrowestAspect / aspect);
  return {halfHeight * aspect, halfHeight};
}

Mat4 Camera::View() const {
  // Moves a point by the negative position first, then turns it back. The object's scale is left
  // out.
  return glm::translate(glm::mat4_cast(glm::conjugate(Object()->Rotation())), -Object()->Position());
}

Mat4 Camera::Projection() const {
  const Vec2 half = HalfSizeAt(nearClip);
  return orthographic ? glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, nearClip, farClip)
                      : glm::frustumLH_NO(-half.x, half.x, -half.y, half.y, nearClip, farClip);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec3 seen = glm::conjugate(Object()->Rotation()) * (point - Object()->Position());
  const Vec2 half = HalfSizeAt(seen.z);
  // In a perspective view the extent is 0 at the camera itself, and such points land mid-screen.
  // Behind the camera it is negative, which mirrors x and y, so callers should look at z first.
  const Vec2 across = half.y == 0 ? Vec2(0) : Vec2(seen) / half;
  return {(across * 0.5f + 0.5f) * PixelSize(), seen.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Vec2 across = Vec2(point) / PixelSize() * 2.f - 1.f;
  return Object()->Position() + Object()->Rotation() * Vec3(across * HalfSizeAt(point.z), point.z);
}

Ray Camera::ScreenToRay(Vec2 point) const {
  const Vec2 across = Vec2(point) / PixelSize() * 2.f - 1.f;
  const Vec3 direction = orthographic ? kForward : Normalise(Vec3(across * HalfSizeAt(1), 1));
  return {ScreenToWorld({point, nearClip}), Object()->Rotation() * direction};
}

void Camera::OnWake() {
  // Layer names replace the mask. Without names it stays as it was set.
  if (!layers_.empty()) cullingMask = 0;
  for (const std::string& name : std::exchange(layers_, {})) cullingMask |= MaskOf({name});
}

void Camera::OnEnable() { ActiveList<Camera>::Add(this); }

void Camera::OnDisable() { ActiveList<Camera>::Remove(this); }

void Camera::Describe(Type<Camera>& type) {
  type.Fields<&Camera::kind, &Camera::stack, &Camera::cullingMask, &Camera::layers_, &Camera::orthographic,
              &Camera::fieldOfView, &Camera::orthographicSize, &Camera::nearClip, &Camera::farClip,
              &Camera::fog, &Camera::background, &Camera::targetTexture>();
}
DESCRIBED(Camera);

}  // namespace engine
