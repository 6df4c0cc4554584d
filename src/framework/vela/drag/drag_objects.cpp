/*
 * Carries an object over the ground with the pointer and sends it back on release; the most
 * derived class also scales it meanwhile. Pointer events set m_curDragStatus and a target, and
 * OnFrame then eases the object towards that target, so the handlers themselves do not move it. On
 * release the status is set before the target, because SetMoveTargetPosition picks the height by
 * it. Shared settings are copied once at the start, before anything is derived from them.
 */
#include "framework/vela/drag/drag_objects.h"

#include "engine/assets/describe.h"
#include "framework/vela/event_util.h"

namespace Vela::Drag {

using engine::PointerEvent;

void Vela_DragData::Describe(Type<Vela_DragData>& type) {
  type.Fields<&Vela_DragData::layerMask, &Vela_DragData::followMoveSpeed, &Vela_DragData::useHeightOffset,
              &Vela_DragData::moveHeightOffset, &Vela_DragData::moveHeightValue>();
}

void Vela_DragScaleData::Describe(Type<Vela_DragScaleData>& type) {
  type.Extends<Vela_DragData>();
  type.Fields<&Vela_DragScaleData::mulScale, &Vela_DragScaleData::scaleSpeed>();
}

void Vela_BaseDragObj::Describe(Type<Vela_BaseDragObj>& type) {
  type.Extends<DragMover>();
  type.Fields<&Vela_BaseDragObj::layerMask, &Vela_BaseDragObj::isWorldPos>();
}

void Vela_BaseDragObj::OnStart() {
  using enum engine::PointerEventKind;
  using Handler = Delegate<const PointerEvent&>;
  DefaultToOwnObject();
  engine::PointerEntries& entries = TakePointerEntries(Object(), handleObj);
  // Calling a pointer to a virtual member runs the override, so these entries reach the handlers
  // of the derived classes too.
  entries.Add(Drag, Handler(this, &Vela_BaseDragObj::OnDragDelegate));
  entries.Add(BeginDrag, Handler(this, &Vela_BaseDragObj::OnBeginDragDelegate));
  entries.Add(EndDrag, Handler(this, &Vela_BaseDragObj::OnEndDragDelegate));
  entries.Add(Cancel, Handler(this, &Vela_BaseDragObj::OnEndDragDelegate));
  ResetRecords(Place());
  canMove = true;
}

void Vela_BaseDragObj::OnFrame() {
  if (!canMove || HasArrived()) return;
  const Vec3 place = Ease(Time::FrameSeconds());
  if (isWorldPos) {
    moveTrans->SetPosition(place);
  } else {
    moveTrans->SetLocalPosition(place);
  }
}

void Vela_BaseDragObj::OnBeginDragDelegate(const PointerEvent&) { m_curDragStatus = EDragStatus::BeginDrag; }

void Vela_BaseDragObj::OnDragDelegate(const PointerEvent& pointer) {
  // When no ground lies under the pointer, the last target stays and the object keeps heading for
  // it.
  if (const auto hit = HitUnder(pointer.position, layerMask)) SetMoveTargetPosition(hit->point);
  m_curDragStatus = EDragStatus::MoveDrag;
}

void Vela_BaseDragObj::OnEndDragDelegate(const PointerEvent&) { m_curDragStatus = EDragStatus::EndDrag; }

void Vela_MoveDragObj::Describe(Type<Vela_MoveDragObj>& type) {
  type.Extends<Vela_BaseDragObj>();
  type.Fields<&Vela_MoveDragObj::useHeightOffset, &Vela_MoveDragObj::moveHeightOffset,
              &Vela_MoveDragObj::moveHeightValue, &Vela_MoveDragObj::useCommonConf>();
}

void Vela_MoveDragObj::OnStart() {
  SetConfData();
  Vela_BaseDragObj::OnStart();
  m_initPosition = Object()->Position();
}

void Vela_MoveDragObj::SetConfData() {
  const Ref<Vela_DragData> common = Vela_DragData::instance;
  if (!common || !useCommonConf) return;
  layerMask = common->layerMask;
  followMoveSpeed = common->followMoveSpeed;
  useHeightOffset = common->useHeightOffset;
  moveHeightOffset = common->moveHeightOffset;
  moveHeightValue = common->moveHeightValue;
}

void Vela_MoveDragObj::OnBeginDragDelegate(const PointerEvent& pointer) {
  if (!m_canDrag) return;
  // Remembers where the object has to return to, unless it is grabbed while it is still on its way back.
  if (m_curDragStatus != EDragStatus::MoveDrag && HasArrived()) m_initPosition = Object()->Position();
  // Starts the new move from the current place, even if the object was still returning.
  ResetRecords(Place());
  Vela_BaseDragObj::OnBeginDragDelegate(pointer);
  // Sets a first target at once instead of waiting for the pointer to move. The call also
  // dispatches DragMoving, which reaches listeners before DragBegin.
  OnDragDelegate(pointer);
  EventUtil::DispatchEvent(DragMoveEventType::DragBegin, {Object(), pointer});
}

void Vela_MoveDragObj::OnDragDelegate(const PointerEvent& pointer) {
  if (!m_canDrag) return;
  Vela_BaseDragObj::OnDragDelegate(pointer);
  EventUtil::DispatchEvent(DragMoveEventType::DragMoving, {Object(), pointer});
}

void Vela_MoveDragObj::OnEndDragDelegate(const PointerEvent& pointer) {
  if (!m_canDrag) return;
  Vela_BaseDragObj::OnEndDragDelegate(pointer);
  // The base handler has already set EndDrag, so this target keeps the initial height instead of
  // the carried one.
  SetMoveTargetPosition(m_initPosition);
  EventUtil::DispatchEvent(DragMoveEventType::DragEnd, {Object(), pointer});
}

void Vela_MoveDragObj::SetMoveTargetPosition(Vec3 point) {
  // With ground at y 0.5 and an offset of 2, the object is carried at 2.5; with useHeightOffset
  // off, it stays at moveHeightValue whatever the ground does.
  const float carried = useHeightOffset ? point.y + moveHeightOffset : moveHeightValue;
  SetTarget({point.x, m_curDragStatus == EDragStatus::EndDrag ? m_initPosition.y : carried, point.z});
}

void Vela_MoveScaleDragObj::Describe(Type<Vela_MoveScaleDragObj>& type) {
  type.Extends<Vela_MoveDragObj>();
  type.Fields<&Vela_MoveScaleDragObj::mulScale, &Vela_MoveScaleDragObj::scaleSpeed>();
}

void Vela_MoveScaleDragObj::OnStart() {
  Vela_MoveDragObj::OnStart();
  m_initScale = Object()->LocalScale();
  // Depends on the factor alone, not on the initial scale. With mulScale 1.5 and scaleSpeed 2 it
  // is 1 per second: an initial scale of 1 reaches 1.5 in half a second, one of 2 reaches 3 in a
  // whole second.
  subScaleSpeed = (mulScale - kOne) * scaleSpeed;
  targetScale = m_initScale * mulScale;
  Log("subScaleSpeed = ", subScaleSpeed);
  canScale = true;
}

void Vela_MoveScaleDragObj::SetConfData() {
  Log("SetConfData 1 ");
  Vela_MoveDragObj::SetConfData();
  if (!Vela_DragData::instance || !useCommonConf) return;
  Log("SetConfData 2");
  // The instance may be a plain Vela_DragData; then the object's own scale values stay.
  if (const auto* common = dynamic_cast<Vela_DragScaleData*>(Vela_DragData::instance.Get())) {
    mulScale = common->mulScale;
    scaleSpeed = common->scaleSpeed;
  }
}

// Changes the scale of each axis until that axis has reached its own goal.
void Vela_MoveScaleDragObj::OnFrame() {
  Vela_MoveDragObj::OnFrame();
  const bool grows = m_curDragStatus == EDragStatus::MoveDrag;
  if (!canScale || (!grows && m_curDragStatus != EDragStatus::EndDrag)) return;
  const Vec3 goal = grows ? targetScale : m_initScale, step = glm::abs(subScaleSpeed) * Time::FrameSeconds();
  const Vec3 scale = Object()->LocalScale();
  // Clamps the goal to what is reachable in this frame, so the last step lands on it exactly: from
  // 1.495 with a step of 0.01 and a goal of 1.5, the result is 1.5, not 1.505.
  if (scale != goal) Object()->SetLocalScale(glm::clamp(goal, scale - step, scale + step));
}

}  // namespace Vela::Drag

DESCRIBED(Vela::Drag::Vela_DragData);
DESCRIBED(Vela::Drag::Vela_DragScaleData);
DESCRIBED(Vela::Drag::Vela_BaseDragObj);
DESCRIBED(Vela::Drag::Vela_MoveDragObj);
DESCRIBED(Vela::Drag::Vela_MoveScaleDragObj);
