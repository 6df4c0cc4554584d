/*
 * Turns finger drags or held keys into one shared direction, ratio and angle that the static
 * getters return. Drag events reach the three delegates through the entries that InitInput adds to
 * the touch layer, and Publish stores the result. Each getter for a stored value first runs
 * ReadKeys, which overwrites that value with the keys as long as no finger holds the stick.
 * m_pointerId decides between the two: it names the finger in charge, or is defaultId when there
 * is none.
 */
#include "characters/staff_touch_joystick.h"

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/pointer.h"

namespace {

using engine::PointerEvent;

struct Published {
  bool _CanTouch = true;
  float _currentAngle = 0;
  float _currentRatioNoLimit = 0;
  Vec2 _joystickDirection{};
  Ref<StaffTouchJoystick> _instance;  // the stick whose OnWake ran last
};
PerRun<Published> stick;

// The sign comes from x: right gives 90 and left gives -90. Straight down has x = 0, so it takes
// the negative branch and gives -180.
void Publish(Vec2 direction, float ratio) {
  stick->_joystickDirection = direction;
  stick->_currentRatioNoLimit = ratio;
  const float angle = Angle(kUp, Vec3(direction, 0));
  stick->_currentAngle = direction.x > 0 ? angle : -angle;
}

// Doesn't go through Publish, which would work out a new angle from the zero direction and lose
// the last heading.
void PublishRest() {
  stick->_joystickDirection = {};
  stick->_currentRatioNoLimit = 0;
}

// The finger's position in `node`. It isn't cached, because the window can be resized.
Vec2 FingerIn(const SceneObject* node, const PointerEvent& event) {
  return engine::ScreenToLocal(node, event.position).value_or(Vec2(0));
}

}  // namespace

bool StaffTouchJoystick::CanTouch() { return stick->_CanTouch; }
float StaffTouchJoystick::CurrentRatio() { return std::min(CurrentRatioNoLimit(), 1.0f); }

float StaffTouchJoystick::CurrentRatioNoLimit() {
  ReadKeys();
  return stick->_currentRatioNoLimit;
}

float StaffTouchJoystick::CurrentAngle() {
  ReadKeys();
  return stick->_currentAngle;
}

Vec2 StaffTouchJoystick::JoystickDirection() {
  ReadKeys();
  return stick->_joystickDirection;
}

Vec3 StaffTouchJoystick::Direction3D() {
  const Vec2 direction = JoystickDirection();
  return {direction.x, 0, direction.y};
}

void StaffTouchJoystick::SetCanTouch(bool canTouch) {
  stick->_CanTouch = canTouch;
  // Reset clears the pointer id, so later drag events of the same finger no longer match.
  if (!canTouch && stick->_instance) stick->_instance->Reset();
}

void StaffTouchJoystick::Describe(Type<StaffTouchJoystick>& type) {
  type.Fields<&StaffTouchJoystick::touchPoint, &StaffTouchJoystick::touchPointBox,
              &StaffTouchJoystick::touchLayer, &StaffTouchJoystick::m_fingerOffsetRatio>();
}
DESCRIBED(StaffTouchJoystick);

void StaffTouchJoystick::OnWake() {
  stick->_instance = this;
  radius = touchPointBox->Size().x / 2;
  rectTransform_TP = touchPoint->Object();
  OriginalPos_TP = rectTransform_TP->LocalPosition();
  m_canvasGroup = rectTransform_TP->Parent()->GetOrAdd<engine::CanvasGroup>();
  // Must be read before the next line hides the stick, or a drag would later restore an alpha of
  // 0.
  m_initAlpha = m_canvasGroup->Alpha();
  m_canvasGroup->SetAlpha(0);
  Publish({}, 0);
  InitInput();
}

void StaffTouchJoystick::InitInput() {
  using enum engine::PointerEventKind;
  Log("TJ.InitInput()");
  engine::PointerEntries* entries = touchLayer->GetOrAdd<engine::PointerEntries>();
  // Without this, a second call would make every event arrive twice.
  entries->RemoveAll();
  entries->Add(Drag, [this](const PointerEvent& event) { OnDragDelegate(event); });
  entries->Add(BeginDrag, [this](const PointerEvent& event) { OnBeginDragDelegate(event); });
  entries->Add(EndDrag, [this](const PointerEvent& event) { OnEndDragDelegate(event); });
  entries->Add(Cancel, [this](const PointerEvent& event) { OnEndDragDelegate(event); });
}

// Called by every getter, because the player walks in the physics step, before any component's OnFrame.
void StaffTouchJoystick::ReadKeys() {
  const StaffTouchJoystick* joystick = stick->_instance.Get();
  if (!joystick || !joystick->IsActive() || joystick->m_pointerId != defaultId || !CanTouch()) return;
  const Vec2 keys = Time::IsStopped() ? Vec2(0) : engine::Input::Stick();  // no keys during adverts
  if (keys == Vec2(0)) {
    PublishRest();
  } else {
    Publish(keys, 1);
  }
}

// Ends the drag. A hidden stick wouldn't notice the finger lifting, and the player would keep walking.
void StaffTouchJoystick::OnDisable() {
  // The published values are shared, so a stick that has been replaced mustn't clear them.
  if (stick->_instance == this) Reset();
}

void StaffTouchJoystick::Reset() {
  PublishRest();
  m_pointerId = defaultId;
  if (rectTransform_TP) rectTransform_TP->SetLocalPosition({OriginalPos_TP, 0});
  if (m_canvasGroup) m_canvasGroup->SetAlpha(0);
}

void StaffTouchJoystick::OnBeginDragDelegate(const PointerEvent& event) {
  // The first finger keeps the stick; a second one is ignored until the first lifts.
  if (m_pointerId != defaultId || !CanTouch()) return;
  // Set before the call of OnDragDelegate below, which ignores other ids.
  m_pointerId = event.pointerId;
  m_canvasGroup->SetAlpha(m_initAlpha);
  touchPointBox->Object()->SetLocalPosition({FingerIn(touchLayer, event), 0});
  OriginalPos_TP = rectTransform_TP->LocalPosition();
  OnDragDelegate(event);
}

void StaffTouchJoystick::OnDragDelegate(const PointerEvent& event) {
  if (event.pointerId != m_pointerId) return;
  if (!CanTouch()) return OnEndDragDelegate(event);
  // A new drag moves the base to the finger, but a rounding error remains, which would count as a direction.
  constexpr float kRest = 0.01f;
  Vec2 offset = FingerIn(rectTransform_TP->Parent(), event) - OriginalPos_TP;
  if (Length(offset) < kRest) offset = {};
  const float distance = Length(offset);
  const Vec2 direction = Normalise(offset);
  rectTransform_TP->SetLocalPosition({OriginalPos_TP + direction * std::min(distance, radius), 0});
  // With a radius of 100 and m_fingerOffsetRatio 0.5, a finger 150 away puts the knob at 100 and
  // publishes 3, which CurrentRatio cuts to 1.
  Publish(direction, distance / (radius * m_fingerOffsetRatio));
}

void StaffTouchJoystick::OnEndDragDelegate(const PointerEvent& event) {
  if (event.pointerId == m_pointerId) Reset();
}
