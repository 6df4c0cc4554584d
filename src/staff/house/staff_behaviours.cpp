/*
 * Holds independent components for saving the player's position, blocking the stick, passing on
 * clicks and facing the camera. Blocking rests on a shared count: enabling a StaffNotCanOperate
 * raises popCount, disabling it lowers the count, and TryMove applies the result to the stick.
 * InitStaticData starts a new count, and resets_ tells components from before the reset that they
 * are no longer included.
 */
#include "staff/house/staff_behaviours.h"

#include "characters/staff_touch_joystick.h"
#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/interface/text.h"
#include "staff/house/staff_manager.h"
#include "staff/people/staff_role_logic.h"
#include "state/save/staff_save_data.h"

using engine::PointerEventKind;

void StaffHeartManager::OnFrame() {
  _time_one_second += Time::FrameSeconds();
  if (_time_one_second < 1) return;
  // Drops the surplus instead of subtracting 1. With frames of 0.4 seconds it saves every 1.2
  // seconds, and one long frame causes one save, not several.
  _time_one_second = 0;
  DoOneSecond();
}

void StaffHeartManager::DoOneSecond() {
  const Vec3 position = StaffManager::Instance()->roleLogic->Object()->Position();
  // A height below the ground is raised to 0, so -0.3 is saved as 0.
  StaffSaveData::SaveCurrentPos({position.x, std::max(position.y, 0.f), position.z});
}

DESCRIBED(StaffNotCanOperate);

void StaffNotCanOperate::InitStaticData() {
  popCount = 0;
  // With two components enabled, popCount goes from 2 to 0, and the changed resets_ keeps their
  // later OnDisable from taking it to -2.
  ++*resets_;
  TryMove();
}

void StaffNotCanOperate::TryMove() {
  Log("popCount:", *popCount);
  StaffTouchJoystick::SetCanTouch(*popCount <= 0);
}

void StaffNotCanOperate::CannotMove() {
  ++*popCount;
  TryMove();
}

// Must be paired with CannotMove. A surplus call takes popCount from 0 to -1, and the next
// CannotMove only brings it back to 0, which does not block the stick.
void StaffNotCanOperate::CanMove() {
  --*popCount;
  TryMove();
}

void StaffNotCanOperate::OnEnable() {
  countedAfter_ = *resets_;
  CannotMove();
}

// If InitStaticData has reset popCount after OnEnable, popCount no longer includes this component.
// Subtracting it would let the player move while the next pop-up is open.
void StaffNotCanOperate::OnDisable() {
  if (countedAfter_ == *resets_) CanMove();
}

void StaffClickEventPenetration::Describe(Type<StaffClickEventPenetration>& type) {
  type.Fields<&StaffClickEventPenetration::bubblingCount,
              &StaffClickEventPenetration::focusMovedNeedBubbling>();
}
DESCRIBED(StaffClickEventPenetration);

void StaffClickEventPenetration::OnPointer(const engine::PointerEvent& event) {
  if (event.hasDragged && !focusMovedNeedBubbling) return;
  int curBubblingCount = bubblingCount;
  std::vector<SceneObject*> raycastResults;
  engine::HitsAt(event.position, raycastResults);
  // Copies the hits as Refs, because a click may destroy this element or those behind it.
  for (const Ref<SceneObject>& hit :
       std::vector<Ref<SceneObject>>(raycastResults.begin(), raycastResults.end())) {
    if (curBubblingCount <= 0) break;
    // Hits can include this element itself, which is skipped like others of its type. Skipped hits
    // don't use up the count.
    if (!hit || hit->Get<StaffClickEventPenetration>() || hit->Get<engine::Text>()) continue;
    Log("Click: ", hit->name);
    if (SceneObject* handler = engine::FindHandler(hit, PointerEventKind::Click))
      engine::SendClick(handler, event.position);
    // A hit without a click handler counts too. With bubblingCount at 1, a plain picture on top
    // ends the search.
    --curBubblingCount;
  }
}

void TestObj::Describe(Type<TestObj>& type) { type.Fields<&TestObj::IsReverse>(); }
DESCRIBED(TestObj);

void TestObj::OnFrame() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const SceneObject* eye = camera->Object();
  // A direction fixes only pitch and yaw, so the roll is taken from the camera below.
  const Vec3 angles = engine::ToEuler(LookRotation(IsReverse ? eye->Forward() : -eye->Forward()));
  const Quat rotation = Euler(angles.x, angles.y, eye->EulerAngles().z);
  constexpr float kMinTurn = 0.1f;  // degrees; each turn makes the canvas arrange its contents again
  if (Angle(rotation, Object()->Rotation()) > kMinTurn) Object()->SetRotation(rotation);
}

DESCRIBED(StaffEnvironment);
