#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/project.h"

namespace engine {

class Texture;

enum class CameraKind { Base, Overlay };
DESCRIBED_ENUM(CameraKind, Base, Overlay)

// Looks along its object's forward axis. A base camera fills the screen. An overlay camera is drawn over the
// base camera whose stack it is in. Overlays that are in no stack are drawn last. Screen points are pixels
// from the lower left.
class Camera : public Component {
 public:
  static constexpr float kNarrowestAspect = 9 / 16.f;  // narrower screens see more above and below

  static Camera* Main();                     // the first active one tagged "MainCamera"; may be null
  static const std::vector<Camera*>& All();  // the active ones, in the order they were enabled

  CameraKind kind = CameraKind::Base;
  std::vector<Ref<Camera>> stack;  // overlays of a base camera, in drawing order
  LayerMask cullingMask = kAllLayers;
  bool orthographic = false;
  float fieldOfView = 40;      // vertical; grows on screens narrower than 9:16, to show the same width
  float orthographicSize = 5;  // half the height
  float nearClip = 1;
  float farClip = 120;
  float fog = 1;                           // multiplies the fog of light.json
  std::optional<Color> background;         // without one, the colour of the fog
  std::shared_ptr<Texture> targetTexture;  // drawn into instead of the screen; keeps the last frame

  Vec2 PixelSize() const;
  Mat4 View() const;
  Mat4 Projection() const;

  Vec3 WorldToScreen(Vec3 point) const;  // z: how far in front of the camera, negative behind it
  Vec3 ScreenToWorld(Vec3 point) const;  // z: distance in front of the camera
  Ray ScreenToRay(Vec2 point) const;     // from the near plane

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  static void Describe(Type<Camera>& type);

 private:
  Vec2 HalfSizeAt(float depth) const;

  std::vector<std::string> layers_;  // layer names for `cullingMask`, as read from a file; cleared in OnWake
};

}  // namespace engine
