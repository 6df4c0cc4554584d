#pragma once

#include "framework/engine_names.h"

namespace engine {
class CanvasGroup;
class Image;
class Rectangle;
struct PointerEvent;
}  // namespace engine

// The stick that steers the player, at home and at work. It appears wherever a finger starts to drag; without
// a finger, the arrow keys and WASD replace it.
class StaffTouchJoystick : public Component {
 public:
  static bool CanTouch();
  static void SetCanTouch(bool canTouch);  // false ends the drag; the player must touch again to steer

  // While the stick isn't used, these are exactly zero. Only the angle keeps its last value.
  static float CurrentRatio();         // share of the full speed, 0 to 1
  static float CurrentRatioNoLimit();  // the same, but goes on rising beyond full speed
  static float CurrentAngle();         // degrees from screen-up, positive to the right
  static Vec2 JoystickDirection();     // on the screen, length 1
  static Vec3 Direction3D();           // on the ground: right is +x, up is +z

  Ref<engine::Image> touchPoint;         // the knob; its parent's CanvasGroup hides the stick
  Ref<engine::Rectangle> touchPointBox;  // the base
  Ref<SceneObject> touchLayer;           // receives the drags
  float m_fingerOffsetRatio = 1;         // share of the radius at which the speed is full

  void Reset();
  void Clear() {}

  void OnBeginDragDelegate(const engine::PointerEvent& event);
  void OnDragDelegate(const engine::PointerEvent& event);
  void OnEndDragDelegate(const engine::PointerEvent& event);

  static void Describe(Type<StaffTouchJoystick>& type);
  void OnWake() override;
  void OnDisable() override;

 private:
  static constexpr int defaultId = -9999;

  static void ReadKeys();
  void InitInput();

  Vec2 OriginalPos_TP{};  // where the knob rests
  Ref<SceneObject> rectTransform_TP;
  float radius = 0;
  float m_initAlpha = 1;
  Ref<engine::CanvasGroup> m_canvasGroup;
  int m_pointerId = defaultId;
};
