#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Animator;
class Canvas;
}  // namespace engine

namespace Vela::Common {

// Small helpers for the whole game. Those for animators, children and buttons ignore null pointers.
class Tools {
 public:
  enum class Transition { None, ColorTint };

  // Animators

  // 0 if there is no such clip.
  static float GetAnimatorLength(const engine::Animator* animator, std::string_view name);
  static void ResetAllTriggers(engine::Animator* animator);
  // Resets all other triggers first.
  static void PlayTriggerAni(engine::Animator* animator, std::string_view triggerName);

  // Children

  static void ClearChildren(SceneObject* parent);           // at the end of the frame
  static void ClearChildrenImmediate(SceneObject* parent);  // at once, starting with the last child
  static std::vector<SceneObject*> GetAllChildObjects(const SceneObject* transform);
  // Searches the direct children before deeper ones. The name may be a path.
  static SceneObject* FindChildRecursively(const SceneObject* parent, std::string_view name);
  static void ChangeLayer(SceneObject* transform, int layer);  // also changes all descendants
  static void CopyTransform(const SceneObject* from, SceneObject* to);
  // Marks a subtree whose equal meshes should be drawn together. The renderer always does that, so this is
  // empty.
  static void EnableGPUInstance(const SceneObject* parent) {}

  // Buttons

  // Adds a Button if the object has none. Earlier listeners stay. Returns a token for RemoveButtonEvent.
  static int AddButtonEvent(SceneObject* object, std::function<void()> callback,
                            Transition transition = Transition::ColorTint);
  static void RemoveButtonEvent(SceneObject* object, int token);
  static void RemoveAllButtonEvent(SceneObject* object);  // listeners bound in the view's file stay
  static void RemoveButton(SceneObject* object);

  // Interface coordinates. Screen positions are pixels from the lower left.

  static float GetCanvasScaleFactor(const engine::Canvas* canvas);  // pixels per canvas unit
  static Vec2 ScreenPositionConvertToUINode(const engine::Canvas* canvas, Vec2 screenPos,
                                            const SceneObject* node);
  static Vec2 ScreenPositionConvertToUINode(float scaleFactor, Vec2 screenPos, const SceneObject* node);
  // Ignores the rotation of ancestors.
  static Vec2 UINodeConvertToScreenPosition(const engine::Canvas* canvas, const SceneObject* node,
                                            Vec2 offset = {});
  static Vec2 UINodeConvertToScreenPosition(float scaleFactor, const SceneObject* node, Vec2 offset = {});
  // The point where the line from the panel's centre to the given point leaves the panel; empty for points
  // inside it.
  static std::optional<Vec2> GetRayIntersectWithRectangle(const engine::Canvas* canvas, Vec2 screenPos,
                                                          const SceneObject* contentPanel);
  static std::optional<Vec2> GetRayIntersectWithRectangle(Vec2 uiLocalPos, const SceneObject* contentPanel);
  static void adaptScreen(engine::Canvas* canvas);  // scales it so that the whole interface fits the screen
  static void UILookAt(SceneObject* transform, Vec3 dir, Vec3 lookAxis);
  static void SetResolution(bool isScale);  // true renders at a width of 360 pixels; false does nothing
  static bool IsPointerOverUIObject(Vec2 screenPos);

  // Geometry

  static Vec3 VectorMult(Vec3 a, Vec3 b) { return a * b; }
  static Vec3 VectorDivision(Vec3 a, Vec3 b) { return a / b; }
  static bool IsEqualZero(float value) { return std::abs(value) < 0.00001f; }
  static float Remap(float value, float from1, float to1, float from2, float to2) {  // not clamped
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
  }
  static Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 euler) {
    return pivot + Euler(euler) * (point - pivot);
  }
  // Tries forward first, then turns to the right step by step. Returns the first direction that is at least
  // `angle` away from all listed objects, or forward if there is none.
  static Vec3 GetNoObjDirection(const SceneObject* transform, std::span<SceneObject* const> list,
                                float angle);
  static void FixRotationIn180(Vec3 from, Vec3& target);

  // Time

  static std::string ConvertTime(int time);                // 5 is "05"
  static std::string GetTime_YMDHM();                      // local time in twelve digits
  static std::string SecondsToTimeFormat(double seconds);  // " 01h02m05s"; whole days are left out
  static double GetCurrentTimestampInSeconds() { return static_cast<double>(Time::UtcSeconds()); }
};

}  // namespace Vela::Common

using Vela::Common::Tools;
