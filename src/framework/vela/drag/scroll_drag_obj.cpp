/*
 * Lays out items in a row and lets the finger scroll it, with a glide after release. The layout
 * methods compute a slot for each visible item, put or slide the items there, and have
 * ComputeRange set the limits of the row's travel. In each frame TouchInput turns the finger into
 * a target, held within those limits unless the type is None, and Move eases the row towards it.
 * Both halves need the unscrolled position and a normalised moveDirection, so TakeInitialData does
 * its work once, at whichever entry comes first.
 */
#include "framework/vela/drag/scroll_drag_obj.h"

#include <numeric>

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "engine/routines/tween.h"
#include "framework/vela/tools.h"

namespace Vela::Drag {
namespace {
constexpr float kTapReach = 0.1f;  // how far the finger may move in a tap
constexpr float kSlowestGlide = 0.1f;
constexpr float kSlowestGlideSeconds = 0.5f;
constexpr float kSlideSeconds = 0.5f;
constexpr float kOvershoot = 1;  // how far the row may move back past its initial position
}  // namespace

using engine::Input;

void Vela_ScrollDragObj::Describe(Type<Vela_ScrollDragObj>& type) {
  type.Extends<DragMover>();
  type.Fields<&Vela_ScrollDragObj::layerMask, &Vela_ScrollDragObj::followMoveDistanceRatio,
              &Vela_ScrollDragObj::tweenFactor, &Vela_ScrollDragObj::containTrans,
              &Vela_ScrollDragObj::autoResetPosition, &Vela_ScrollDragObj::IntervalDistance,
              &Vela_ScrollDragObj::moveDirection, &Vela_ScrollDragObj::widthList>();
}

void Vela_ScrollDragObj::OnStart() {
  // Read before TakeInitialData sets isStart: the owner may have laid out the row before this
  // start. InputWidth is left to the owner because it needs the widths.
  const bool isLaidOut = isStart;
  TakeInitialData();
  ResetRecords(moveTrans->LocalPosition());
  m_curDragStatus = EDragStatus::EndDrag;  // until a finger touches the row
  _canMove = true;
  if (!isLaidOut && autoResetPosition != EAutoResetPositionType::InputWidth) ResetObjList();
}

void Vela_ScrollDragObj::TakeInitialData() {
  if (std::exchange(isStart, true)) return;
  DefaultToOwnObject();
  if (!containTrans) containTrans = Object();
  // Until ComputeRange widens it, the range is a single point, so a row with limits cannot scroll.
  moveNodeInitPos = moveNodeMinPos = moveNodeMaxPos = moveTrans->LocalPosition();
  moveDirection = Normalise(moveDirection);
}

// The finger

void Vela_ScrollDragObj::OnFrame() {
  if (!_canMove) return;
  TouchInput();
  Move();
}

void Vela_ScrollDragObj::TouchInput() {
  if (Input::PointerReleased() && !Input::PointerPressed()) {
    m_curDragStatus = EDragStatus::EndDrag;
    return;
  }
  if (!Input::PointerPressed() && !Input::PointerHeld()) return;
  const auto hit = HitUnder(Input::PointerPosition(), layerMask);
  if (!hit) return;
  if (Input::PointerPressed()) {
    downPos = hit->point;
    ResetRecords(moveTrans->LocalPosition());
    m_curDragStatus = EDragStatus::None;
  } else if (m_curDragStatus == EDragStatus::MoveDrag) {
    SetMoveTargetPosition(hit->point);
  } else if (m_curDragStatus == EDragStatus::None && HasLeftTheTap(hit->point)) {
    // Called while the status is still None, this only stores the finger's position. The distance
    // covered within the tap is thus not added to the row's target.
    SetMoveTargetPosition(hit->point);
    m_curDragStatus = EDragStatus::MoveDrag;
    enterTween = false;
    failTweenFactor = 1;
    tweenLastTime = 0;
  }
}

bool Vela_ScrollDragObj::HasLeftTheTap(Vec3 point) const {
  for (int axis = 0; axis < 3; axis++) {
    // Only the first axis with a direction counts. For a row along x, 0.15 along x starts a
    // scroll, while no distance along y does.
    if (moveDirection[axis] != 0) return std::abs(downPos[axis] - point[axis]) > kTapReach;
  }
  return true;
}

void Vela_ScrollDragObj::SetMoveTargetPosition(Vec3 point) {
  // With a direction of (1, 0, 0) and a ratio of 5, a finger move of 0.2 along x shifts the target
  // by 1 before the limits apply; the other axes drop out.
  const Vec3 offset = (point - lastTargetPos) * moveDirection * followMoveDistanceRatio;
  lastTargetPos = point;
  if (m_curDragStatus == EDragStatus::MoveDrag)
    SetTarget(FixMoveTargetPosition(m_moveTargetData.position + offset));
}

Vec3 Vela_ScrollDragObj::FixMoveTargetPosition(Vec3 target) const {
  if (autoResetPosition == EAutoResetPositionType::None) return target;
  // On axes without a direction both limits equal the initial position, so the row cannot drift
  // sideways.
  return glm::clamp(target, moveNodeMinPos, moveNodeMaxPos);
}

void Vela_ScrollDragObj::Move() {
  const bool isHeld = m_curDragStatus == EDragStatus::MoveDrag;
  if (HasArrived()) {
    if (isMoving && !isHeld && !cor_MoveEnd.IsRunning()) cor_MoveEnd = StartRoutine(MoveEnd());
    return;
  }
  // Movement has resumed, so a pending MoveEnd must not clear isMoving.
  cor_MoveEnd.Stop();
  isMoving = true;
  if (!isHeld && !enterTween) {
    enterTween = true;
    // Restarts the ease from the current position with the time that is left: 0.5 s in total and
    // 0.2 s elapsed leave 0.3 s.
    m_moveTargetData.totalTime -= m_moveTargetData.lerpTime;
    m_moveTargetData.lerpTime = 0;
    m_moveTargetData.startPos = m_moveCurData.position;
  }
  if (enterTween) SlowDown();
  moveTrans->SetLocalPosition(Ease(Time::FrameSeconds() * failTweenFactor));
}

// Once the row has slowed down to the minimum speed, tweenLastTime is reset every frame. So the row normally
// glides on until it reaches its target.
void Vela_ScrollDragObj::SlowDown() {
  // With a tweenFactor of 0.5 the speed factor falls from 1 to 0.1 in 1.8 s; with 0 the row glides
  // at full speed.
  failTweenFactor -= Time::FrameSeconds() * tweenFactor;
  if (failTweenFactor < kSlowestGlide) {
    failTweenFactor = kSlowestGlide;
    tweenLastTime = kSlowestGlideSeconds;
  }
  if (tweenLastTime <= 0) return;
  tweenLastTime -= Time::FrameSeconds();
  if (tweenLastTime > 0) return;
  failTweenFactor = 0;
  ResetRecords(m_moveCurData.position);
}

Routine Vela_ScrollDragObj::MoveEnd() {
  co_await NextFrame();
  isMoving = false;
}

// The row

Vela_ScrollDragObj* Vela_ScrollDragObj::SetScrollType(EAutoResetPositionType type, Widths list) {
  autoResetPosition = type;
  return SetSizeList(std::move(list));
}

Vela_ScrollDragObj* Vela_ScrollDragObj::SetSizeList(Widths list) {
  widthList = std::move(list);
  return this;
}

void Vela_ScrollDragObj::ResetObjList() {
  if (autoResetPosition == EAutoResetPositionType::IntervalDistance) ResetIntervalDistanceObjList();
  if (autoResetPosition != EAutoResetPositionType::InputWidth) return;
  if (widthList) {
    ResetInputWidthObjList(*widthList);
  } else {
    Error("ResetObjList 配置表中物品尺寸未传入！！！");
  }
}

void Vela_ScrollDragObj::ResetIntervalDistanceObjList() {
  // Place comes first: it destroys hidden items at once, and ComputeRange counts the children.
  Place(SlotsByInterval());
  ComputeRange(nullptr);
}

void Vela_ScrollDragObj::ResetInputWidthObjList(const Widths& widths) {
  itemsDir = SlotsByWidth(widths);
  Place(itemsDir);
  ComputeRange(&widths);
}

// `act` is dropped without a call if the type is None, or InputWidth without widths.
void Vela_ScrollDragObj::UpdateObjList(Action act) {
  if (autoResetPosition == EAutoResetPositionType::IntervalDistance) {
    UpdateIntervalDistanceObjList(std::move(act));
  } else if (autoResetPosition == EAutoResetPositionType::InputWidth && widthList) {
    TakeInitialData();
    // Rebuilds the widths from the remembered slots: if items of widths 1, 2 and 3 lose the middle
    // one, 1 and 3 remain. An item that is not in itemsDir adds no width.
    widthList->clear();
    for (const SceneObject* item : moveTrans->Children()) {
      const auto slot = std::ranges::find(itemsDir, item, [](const Slot& one) { return one.item.Get(); });
      if (slot != itemsDir.end() && item->IsActiveSelf()) widthList->push_back(slot->width);
    }
    UpdateInputWidthObjList(*widthList, std::move(act));
  }
}

void Vela_ScrollDragObj::UpdateIntervalDistanceObjList(Action act) {
  const std::vector<Slot> slots = SlotsByInterval();
  ComputeRange(nullptr);
  Slide(slots, std::move(act));
}

void Vela_ScrollDragObj::UpdateInputWidthObjList(const Widths& widths, Action act) {
  const std::vector<Slot> slots = SlotsByWidth(widths);
  ComputeRange(&widths);
  Slide(slots, std::move(act));
}

auto Vela_ScrollDragObj::SlotsByInterval() -> std::vector<Slot> {
  TakeInitialData();
  std::vector<Slot> slots;
  // Half an interval inside the edge of the visible area. An interval of 2 along x and a size of
  // 10 give -4, then -2, 0, 2 and 4.
  Vec3 cursor = (IntervalDistance - containTrans->WorldScale() * Normalise(IntervalDistance)) / 2.f;
  for (SceneObject* item : moveTrans->Children()) {
    if (!item->IsActiveSelf()) continue;
    // On axes without an interval the item keeps its own coordinate.
    slots.push_back({item, glm::mix(item->LocalPosition(), cursor, glm::notEqual(IntervalDistance, kZero))});
    cursor += IntervalDistance;
  }
  return slots;
}

auto Vela_ScrollDragObj::SlotsByWidth(const Widths& widths) -> std::vector<Slot> {
  TakeInitialData();
  std::vector<Slot> slots;
  // A row along x with a size of 10 starts at -5; widths 2 and 3 then put the centres at -4 and
  // -1.5.
  Vec3 edge = -containTrans->WorldScale() * moveDirection / 2.f;
  for (SceneObject* item : moveTrans->Children()) {
    if (!item->IsActiveSelf()) continue;
    const float width = slots.size() < widths.size() ? widths[slots.size()] : 0;
    slots.push_back({item, edge + moveDirection * (width / 2), width});
    edge += moveDirection * width;
  }
  if (slots.size() > widths.size()) Error(Object()->Path(), " has more items than widths");
  return slots;
}

void Vela_ScrollDragObj::Place(const std::vector<Slot>& slots) {
  for (const Slot& slot : slots) slot.item->SetLocalPosition(slot.place);
  for (SceneObject* item : Tools::GetAllChildObjects(moveTrans)) {
    if (!item->IsActiveSelf()) DestroyNow(item);
  }
}

void Vela_ScrollDragObj::Slide(const std::vector<Slot>& slots, Action act) {
  for (const Slot& slot : slots)
    engine::Tween::LocalMove(slot.item, slot.place, kSlideSeconds).SetEase(engine::Ease::OutBack);
  if (!act) return;
  if (slots.empty()) return act();
  // The timer is created last, so that the items arrive before `act` runs.
  engine::Tween::Timer(this, kSlideSeconds).OnComplete(std::move(act));
}

void Vela_ScrollDragObj::ComputeRange(const Widths* widths) {
  float length = 0;
  for (int axis = 0; axis < 3; axis++) {
    if (moveDirection[axis] == 0) continue;
    const float halfSeen = containTrans->WorldScale()[axis] / 2;
    if (autoResetPosition == EAutoResetPositionType::IntervalDistance) {
      // Five items at an interval of 2, seen through a size of 6, give 10 - 3 = 7.
      length = std::abs(IntervalDistance[axis]) * moveTrans->ChildCount() - halfSeen;
    } else if (autoResetPosition == EAutoResetPositionType::InputWidth && widths) {
      length = std::accumulate(widths->begin(), widths->end(), 0.f) - halfSeen;
    }
  }
  length = std::max(length, 0.f);
  moveNodeMinPos = moveNodeMaxPos = moveNodeInitPos;
  for (int axis = 0; axis < 3; axis++) {
    if (moveDirection[axis] == 0) continue;
    // To show the items beyond the visible area, a row moves against `moveDirection`. A column is filled from
    // the top and moves along `moveDirection`.
    const bool travelsBack = (moveDirection[axis] > 0) != (axis == 1);
    // With a length of 7 and a direction of (1, 0, 0), x may run from 7 below the initial position
    // to 1 above it.
    moveNodeMinPos[axis] -= travelsBack ? length : kOvershoot;
    moveNodeMaxPos[axis] += travelsBack ? kOvershoot : length;
  }
}

}  // namespace Vela::Drag

DESCRIBED(Vela::Drag::Vela_ScrollDragObj);
