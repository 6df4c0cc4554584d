/*
 * Stateless helpers for scene objects, animators, buttons, interface coordinates and time. The
 * coordinate conversions build on each other: the canvas overloads look up the scale factor and
 * pass it on, screen to node works from the canvas down, node to screen works up, and the ray test
 * first brings its screen point into the panel's own coordinates. These conversions need a valid
 * canvas and node. ConvertTime supplies the two-digit parts of both time formats.
 */
#include "framework/vela/tools.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/host/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"

namespace Vela::Common {
namespace {

using engine::Button;
using engine::Canvas;
using engine::Screen;

constexpr int kLowResolutionWidth = 360;
constexpr int kLowResolutionHeight = 720;
constexpr int kDirectionStep = 5;  // degrees
constexpr double kSecondsPerDay = 86400;

Vec2 ScreenCentre() { return {Screen::Width() / 2, Screen::Height() / 2}; }

// Both conversions stop here, so for a node below a canvas the canvas object's own position and
// scale stay out of the result.
bool IsTopOfCanvas(const SceneObject* node) { return !node->Parent() || node->Parent()->Get<Canvas>(); }

Button* ButtonOf(const SceneObject* object) { return object ? object->Get<Button>() : nullptr; }

}  // namespace

float Tools::GetAnimatorLength(const engine::Animator* animator, std::string_view name) {
  return animator ? animator->ClipLength(name) : 0;
}

void Tools::ResetAllTriggers(engine::Animator* animator) {
  if (animator) animator->ResetTriggers();
}

void Tools::PlayTriggerAni(engine::Animator* animator, std::string_view triggerName) {
  if (!animator) return;
  // A trigger still pending from an earlier call could otherwise fire after this one.
  animator->ResetTriggers();
  animator->SetTrigger(triggerName);
}

void Tools::ClearChildren(SceneObject* parent) {
  for (SceneObject* child : GetAllChildObjects(parent)) Destroy(child);
}

void Tools::ClearChildrenImmediate(SceneObject* parent) {
  if (!parent) return;
  // Backwards, because each removal takes effect at once and shifts the later children down; the
  // lower indexes stay valid.
  for (int i = parent->ChildCount() - 1; i >= 0; --i) DestroyNow(parent->Child(i));
}

std::vector<SceneObject*> Tools::GetAllChildObjects(const SceneObject* transform) {
  return transform ? transform->Children() : std::vector<SceneObject*>();
}

SceneObject* Tools::FindChildRecursively(const SceneObject* parent, std::string_view name) {
  if (!parent) return nullptr;
  if (SceneObject* direct = parent->FindChild(name)) return direct;
  // Depth first: a match deep below the first child is returned before the children of the second
  // one are looked at.
  for (const SceneObject* child : parent->Children()) {
    if (SceneObject* found = FindChildRecursively(child, name)) return found;
  }
  return nullptr;
}

void Tools::ChangeLayer(SceneObject* transform, int layer) {
  if (transform) transform->SetLayerOfSubtree(layer);
}

void Tools::CopyTransform(const SceneObject* from, SceneObject* to) {
  if (!from || !to) return;
  to->SetPosition(from->Position());
  to->SetRotation(from->Rotation());
  to->SetLocalScale(from->LocalScale());
}

int Tools::AddButtonEvent(SceneObject* object, std::function<void()> callback, Transition transition) {
  if (!object) return 0;
  Button* button = object->GetOrAdd<Button>();
  // Set on each call, so the latest caller decides the transition for the whole button.
  button->SetTransition(transition == Transition::None ? Button::Transition::None
                                                       : Button::Transition::ColorTint);
  return button->AddListener(std::move(callback));
}

void Tools::RemoveButtonEvent(SceneObject* object, int token) {
  if (Button* button = ButtonOf(object)) button->RemoveListener(token);
}

void Tools::RemoveAllButtonEvent(SceneObject* object) {
  if (Button* button = ButtonOf(object)) button->RemoveAllListeners();
}

void Tools::RemoveButton(SceneObject* object) { Destroy(ButtonOf(object)); }

float Tools::GetCanvasScaleFactor(const Canvas* canvas) { return canvas->ScaleFactor(); }

Vec2 Tools::ScreenPositionConvertToUINode(const Canvas* canvas, Vec2 screenPos, const SceneObject* node) {
  return ScreenPositionConvertToUINode(GetCanvasScaleFactor(canvas), screenPos, node);
}

// Recurses to the top node, where pixels become canvas units from the screen centre, then undoes
// one node's transform per level on the way back. On a 1000 by 2000 screen with factor 2, (700,
// 1000) becomes (100, 0); an unrotated top node at (40, 0) with scale 2 turns that into (30, 0).
// No scale on the way may be 0.
Vec2 Tools::ScreenPositionConvertToUINode(float scaleFactor, Vec2 screenPos, const SceneObject* node) {
  const Vec2 inParent = IsTopOfCanvas(node)
                            ? (screenPos - ScreenCentre()) / scaleFactor
                            : ScreenPositionConvertToUINode(scaleFactor, screenPos, node->Parent());
  const Vec2 unscaled = (inParent - Vec2(node->LocalPosition())) / Vec2(node->LocalScale());
  return Euler(-node->LocalEuler()) * Vec3(unscaled, 0);
}

Vec2 Tools::UINodeConvertToScreenPosition(const Canvas* canvas, const SceneObject* node, Vec2 offset) {
  return UINodeConvertToScreenPosition(GetCanvasScaleFactor(canvas), node, offset);
}

// The offset is in the parent's units; the node's own scale does not affect it. A node at (40, 0)
// below a top node at (10, 0) with scale 2 gives 40 * 2 + 10 = 90, and factor 2 makes that 180
// pixels right of the screen centre.
Vec2 Tools::UINodeConvertToScreenPosition(float scaleFactor, const SceneObject* node, Vec2 offset) {
  Vec2 point = Vec2(node->LocalPosition()) + offset;
  while (!IsTopOfCanvas(node)) {
    node = node->Parent();
    point = point * Vec2(node->LocalScale()) + Vec2(node->LocalPosition());
  }
  return point * scaleFactor + ScreenCentre();
}

std::optional<Vec2> Tools::GetRayIntersectWithRectangle(const Canvas* canvas, Vec2 screenPos,
                                                        const SceneObject* contentPanel) {
  return GetRayIntersectWithRectangle(ScreenPositionConvertToUINode(canvas, screenPos, contentPanel),
                                      contentPanel);
}

// Takes the panel's centre as the origin. A 200 by 100 panel has half sizes 100 and 50, so (200,
// 50) is divided by 2 and gives (100, 25) on the right edge, while (50, 25) gives no result.
std::optional<Vec2> Tools::GetRayIntersectWithRectangle(Vec2 uiLocalPos, const SceneObject* contentPanel) {
  engine::Rectangle* rectangle = contentPanel->Get<engine::Rectangle>();
  if (!rectangle) return std::nullopt;
  const Vec2 half = rectangle->Size() / 2.f;
  if (half.x <= 0 || half.y <= 0) return std::nullopt;
  // 1 if the point is on the panel's edge, 2 if it is twice as far from the centre.
  const float beyond = std::max(std::abs(uiLocalPos.x) / half.x, std::abs(uiLocalPos.y) / half.y);
  return beyond >= 1 ? std::optional(uiLocalPos / beyond) : std::nullopt;
}

void Tools::adaptScreen(Canvas* canvas) {
  if (!canvas) return;
  engine::CanvasScaler scaler = canvas->Scaler();
  const Vec2 factors = Screen::Size() / scaler.reference;
  // The smaller ratio decides. A 1080 by 2400 screen with a 1080 by 1920 reference gives 1 and
  // 1.25, so match is 0.
  scaler.match = factors.x < factors.y ? 0 : 1;
  canvas->SetScaler(scaler);
}

void Tools::UILookAt(SceneObject* transform, Vec3 dir, Vec3 lookAxis) {
  transform->SetRotation(engine::FromToRotation(lookAxis, dir));
}

void Tools::SetResolution(bool isScale) {
  if (!isScale || Screen::Width() <= kLowResolutionWidth || Screen::Height() <= kLowResolutionHeight) return;
  // Keeps the aspect ratio: 1080 by 2400 is divided by 3 and becomes 360 by 800.
  Screen::SetSize(kLowResolutionWidth, Screen::Height() / (Screen::Width() / kLowResolutionWidth));
}

bool Tools::IsPointerOverUIObject(Vec2 screenPos) { return engine::FrontHitAt(screenPos) != nullptr; }

// Tests up to 72 directions around the vertical axis, skipping null entries and the object itself.
// With a level forward direction, one object straight ahead at the same height and an angle of 28,
// turns 0 to 25 are refused and 30 is returned.
Vec3 Tools::GetNoObjDirection(const SceneObject* transform, std::span<SceneObject* const> list, float angle) {
  for (int turn = 0; turn < 360; turn += kDirectionStep) {
    const Vec3 candidate = Euler(0, static_cast<float>(turn), 0) * transform->Forward();
    const auto isInTheWay = [&](const SceneObject* other) {
      return other && other != transform &&
             Angle(candidate, other->Position() - transform->Position()) < angle;
    };
    if (std::ranges::none_of(list, isInTheWay)) return candidate;
  }
  return transform->Forward();
}

void Tools::FixRotationIn180(Vec3 from, Vec3& target) {
  for (int axis = 0; axis < 3; ++axis) {
    // Brings the target within half a turn, so that interpolating goes the short way: 350 to 10
    // becomes 350 to 370. One shift is enough while the two differ by less than 540 degrees.
    if (std::abs(target[axis] - from[axis]) > 180) target[axis] += target[axis] > from[axis] ? -360 : 360;
  }
}

std::string Tools::ConvertTime(int time) { return Concat(time > 9 ? "" : "0", time); }

std::string Tools::GetTime_YMDHM() {
  const engine::Date now = Time::LocalDate();
  return Concat(now.year, ConvertTime(now.month), ConvertTime(now.day), ConvertTime(now.hour),
                ConvertTime(now.minute));
}

std::string Tools::SecondsToTimeFormat(double seconds) {
  // Negative input counts as 0. 90061 seconds are one day and 3661 seconds, which gives 1 hour, 61
  // % 60 = 1 minute and 1 second.
  const int ofDay = ToInt(std::fmod(std::max(seconds, 0.0), kSecondsPerDay));
  return Concat(' ', ConvertTime(ofDay / 3600), 'h', ConvertTime(ofDay / 60 % 60), 'm',
                ConvertTime(ofDay % 60), 's');
}

}  // namespace Vela::Common
