/*
 * Turns pointer events on an object into click events. OnStart registers the three handlers. Down
 * records where the touch began, Drag reports a success once the finger has gone far enough up,
 * and Up judges a touch that has no result yet. Judge marks the touch as reported, and Tell sends
 * the news through both event systems.
 */
#include "framework/vela/drag/click_objects.h"

#include "engine/assets/describe.h"
#include "framework/tessel/event_system.h"
#include "framework/vela/event_util.h"

namespace Vela::Click {

using engine::PointerEvent;

void Vela_ClickData::Describe(Type<Vela_ClickData>& type) {
  type.Fields<&Vela_ClickData::moveOffset, &Vela_ClickData::useDragUp, &Vela_ClickData::successOffset>();
}

void Vela_BaseClickObj::Describe(Type<Vela_BaseClickObj>& type) {
  type.Fields<&Vela_BaseClickObj::useCommonConf, &Vela_BaseClickObj::moveOffset,
              &Vela_BaseClickObj::useDragUp, &Vela_BaseClickObj::successOffset,
              &Vela_BaseClickObj::handleObj>();
}

void Vela_BaseClickObj::OnStart() {
  using Kind = engine::PointerEventKind;
  using Handler = Delegate<const PointerEvent&>;
  // Comes before TakePointerEntries, which may have to add the entries to the handle.
  if (!handleObj) handleObj = Object();
  // Copies just the ClickThresholds part, so handleObj stays as it was. This happens once, so
  // later changes to the common settings don't reach this object.
  if (Vela_ClickData::instance && useCommonConf)
    static_cast<ClickThresholds&>(*this) = *Vela_ClickData::instance;
  engine::PointerEntries& entries = Drag::TakePointerEntries(Object(), handleObj);
  entries.Add(Kind::Drag, Handler(this, &Vela_BaseClickObj::OnDragDelegate));
  entries.Add(Kind::Down, Handler(this, &Vela_BaseClickObj::OnBeginDragDelegate));
  entries.Add(Kind::Up, Handler(this, &Vela_BaseClickObj::OnEndDragDelegate));
}

void Vela_BaseClickObj::OnBeginDragDelegate(const PointerEvent& pointer) {
  isUp = false;
  downPos = Object()->Position();
  disScreenPos = Drag::ScreenOffset(downPos, pointer.position);
  Tell(ClickEventType::ClickDown, "OnClickDown", pointer);
}

void Vela_BaseClickObj::OnDragDelegate(const PointerEvent& pointer) {
  if (useDragUp && WayOf(pointer).y > successOffset) Judge(true, pointer);
}

void Vela_BaseClickObj::OnEndDragDelegate(const PointerEvent& pointer) {
  // moveOffset is compared with a squared length: the default 0.2 allows a way of about 0.45, as
  // 0.45 * 0.45 is about 0.2.
  if (!isUp) Judge(engine::SquaredLength(WayOf(pointer)) <= moveOffset, pointer);
}

Vec3 Vela_BaseClickObj::WayOf(const PointerEvent& pointer) const {
  return Drag::CarriedPoint(pointer.position, disScreenPos) - downPos;
}

void Vela_BaseClickObj::Judge(bool isSuccess, const PointerEvent& pointer) {
  Log(isSuccess ? "Do Success" : "Do ClickUp");
  isUp = true;
  if (isSuccess) Tell(ClickEventType::ClickSuccess, "OnClickSuccess", pointer);
  // Follows a success too, so listeners hear of the success first and then of the release.
  Tell(ClickEventType::ClickUp, "OnClickUp", pointer);
}

void Vela_BaseClickObj::Tell(const char* name, const char* descriptor, const PointerEvent& pointer) const {
  EventUtil::DispatchEvent(name, {Object(), pointer});
  EventSystem::goEvent(descriptor, {Object()});
}

}  // namespace Vela::Click

DESCRIBED(Vela::Click::Vela_ClickData);
DESCRIBED(Vela::Click::Vela_BaseClickObj);
