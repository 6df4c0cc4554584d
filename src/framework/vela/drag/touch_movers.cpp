/*
 * Moves objects with the pointer, some of them after a click has brought them into play.
 * Src_ClickMoveObj flies a clicked item to its target and hands it to that item's
 * Vela_TouchScreenMoveObj, which follows the pointer, can hold the object within a collider area
 * or a circle, and dispatches begin, move and end events. Src_TouchMoveRotate listens for begin
 * and end and turns the object while it is held. The listeners read their object from the first
 * event argument, and each works with one object at a time.
 */
#include "framework/vela/drag/touch_movers.h"

#include "engine/assets/describe.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/routines/tween.h"
#include "framework/tessel/event_system.h"
#include "framework/vela/drag/click_objects.h"

namespace Vela::Drag {
namespace {

// An item reaches its final size this long before it lands. If the whole flight is shorter than this, scaling
// takes this long instead.
constexpr float kShortestScaleSeconds = 0.2f;
constexpr float kTurnSeconds = 0.2f;
constexpr float kProbeLength = 100;
constexpr float kCircleShare = 0.9f;  // how far out an object may move, as a share of the mesh's radius

// A plane to slide on. `right` and `up` are the world directions for the screen's right and up. A move is
// allowed only if a ray from the new position along `probe` hits a collider in `limitLayerMask`.
struct Plane {
  Vec3 right, up, probe;
  Vec3 firstTry;  // if a move isn't allowed, only its part along this axis is tried, then only the rest
};

// XZ_Circle also ends up in the default case; SetMoveTargetPosition asks for XZ in its place.
std::optional<Plane> PlaneOf(EDragAxis axis) {
  switch (axis) {
    case EDragAxis::XY:
      return Plane{kRight, kUp, kForward, kUp};
    case EDragAxis::XZ:
      return Plane{kRight, kForward, kDown, kForward};
    case EDragAxis::YZ:
      return Plane{kForward, kUp, kRight, kForward};
    default:
      return std::nullopt;
  }
}

SceneObject* SubjectOf(const EventArgs& event) {
  // The pointer form of any_cast gives null on another type instead of throwing, so the sender
  // must pass exactly a SceneObject*.
  SceneObject* const* object = event.args.empty() ? nullptr : std::any_cast<SceneObject*>(&event.args[0]);
  return object ? *object : nullptr;
}

}  // namespace

using engine::Input;
using engine::Tween;

void Src_ClickMoveObj::Describe(Type<Src_ClickMoveObj>& type) {
  type.Fields<&Src_ClickMoveObj::targetMoveTrans, &Src_ClickMoveObj::moveTime, &Src_ClickMoveObj::mulScale>();
}

void Src_ClickMoveObj::OnEnable() {
  using Click::ClickEventType;
  operateEnd = false;
  EventUtil::AddListener(ClickEventType::ClickDown, {this, &Src_ClickMoveObj::OnClickDown}, this);
  EventUtil::AddListener(ClickEventType::ClickUp, {this, &Src_ClickMoveObj::OnClickUp}, this);
  EventUtil::AddListener(ClickEventType::ClickSuccess, {this, &Src_ClickMoveObj::OnClickSuccess}, this);
}

void Src_ClickMoveObj::OnClickDown(const EventArgs& args) {
  // The first pressed item holds the place; presses on others are ignored until it is released or
  // handed over.
  if (!moveObj) moveObj = SubjectOf(args);
}

void Src_ClickMoveObj::OnClickUp(const EventArgs& args) {
  if (moveObj.Get() == SubjectOf(args)) moveObj = nullptr;
}

void Src_ClickMoveObj::OnClickSuccess(const EventArgs& args) {
  SceneObject* item = SubjectOf(args);
  if (!item || moveObj.Get() != item) return;
  item->SetParent(targetMoveTrans->Parent());
  // A moveTime of 0.5 scales in 0.3 s; one of 0.15 scales in 0.2 s and so ends after the landing.
  Tween::Scale(item, mulScale * item->LocalScale(),
               moveTime > kShortestScaleSeconds ? moveTime - kShortestScaleSeconds : kShortestScaleSeconds);
  // The flight may outlast this component, so the callback checks a Ref before using it.
  Tween::Move(item, targetMoveTrans->Position(), moveTime).OnComplete([self = Ref(this), item] {
    if (self) self->HandOver(item);
  });
}

void Src_ClickMoveObj::HandOver(const SceneObject* item) {
  // CanMove takes the landing place as the new start. Without it, the mover would work with the
  // position from before the flight.
  if (auto* mover = item->Get<Vela_TouchScreenMoveObj>()) mover->CanMove();
  SetEnabled(false);
  moveObj = nullptr;
  operateEnd = true;
}

void Vela_TouchScreenMoveData::Describe(Type<Vela_TouchScreenMoveData>& type) {
  type.Fields<&Vela_TouchScreenMoveData::followMoveSpeed, &Vela_TouchScreenMoveData::moveDistanceMap,
              &Vela_TouchScreenMoveData::limitLayerMask, &Vela_TouchScreenMoveData::dragAxis,
              &Vela_TouchScreenMoveData::centerTrans, &Vela_TouchScreenMoveData::radius>();
}

void Vela_TouchScreenMoveData::SetCircleData(EDragAxis axis, SceneObject* centre, float r) {
  dragAxis = axis;
  centerTrans = centre;
  radius = r;
}

void Vela_TouchScreenMoveObj::Describe(Type<Vela_TouchScreenMoveObj>& type) {
  type.Extends<DragMover>();
  type.Fields<&Vela_TouchScreenMoveObj::moveDistanceMap, &Vela_TouchScreenMoveObj::useCommonConf,
              &Vela_TouchScreenMoveObj::limitLayerMask, &Vela_TouchScreenMoveObj::dragAxis,
              &Vela_TouchScreenMoveObj::centerTrans, &Vela_TouchScreenMoveObj::radius>();
}

void Vela_TouchScreenMoveObj::OnStart() {
  SetConfData();
  DefaultToOwnObject();
  CanMove();
}

void Vela_TouchScreenMoveObj::CanMove() {
  ResetRecords(Object()->Position());
  canMove = true;
}

void Vela_TouchScreenMoveObj::SetConfData() {
  if (const Ref<Vela_TouchScreenMoveData> common = Vela_TouchScreenMoveData::instance;
      common && useCommonConf) {
    followMoveSpeed = common->followMoveSpeed;
    limitLayerMask = common->limitLayerMask;
    dragAxis = common->dragAxis;
    centerTrans = common->centerTrans;
    moveDistanceMap = common->moveDistanceMap;
  }
  SetCircleData(dragAxis, centerTrans, radius);
}

void Vela_TouchScreenMoveObj::SetCircleData(EDragAxis axis, SceneObject* centre, float r) {
  dragAxis = axis;
  centerTrans = centre;
  radius = r;
  if (!centre || radius > 0) return;
  // A mesh half-width of 0.5 at a world scale of 4 gives 0.5 * 4 * 0.9 = 1.8. Without a mesh the
  // radius stays as passed.
  if (const engine::SharedMesh& mesh = centre->Need<engine::Renderer>()->GetMesh())
    radius = mesh->LocalBounds().Extents().x * centre->WorldScale().x * kCircleShare;
}

void Vela_TouchScreenMoveObj::OnFrame() {
  if (!canMove) return;
  TouchInput();
  if (HasArrived()) return;
  m_moveCurData.position = m_moveTargetData.position;
  moveTrans->SetPosition(m_moveCurData.position);
}

void Vela_TouchScreenMoveObj::TouchInput() {
  const Vec3 pointer(Input::PointerPosition(), 0);
  const std::optional<Plane> plane = PlaneOf(dragAxis);
  if (Input::PointerPressed()) {
    const Vec3 place = moveTrans->Position();
    // Writes the position in the plane's own axes, as if the plane faced the screen: on XZ, (3, 1,
    // 5) becomes (3, 5, 0). The branch for a held pointer converts back.
    const Vec3 upright = plane ? Vec3(dot(place, plane->right), dot(place, plane->up), 0) : place;
    // Keeps the distance between object and pointer, so that the object does not jump under the
    // finger.
    disScreenPos = ScreenOffset(upright, pointer);
    ResetRecords(Object()->Position());
    OnBeginDragDelegate(pointer);
  } else if (Input::PointerReleased()) {
    // Drops what is left of the move; the object stays where it is.
    m_moveTargetData = m_moveCurData;
    OnEndDragDelegate(pointer);
  } else if (Input::PointerHeld()) {
    const Vec3 carried = CarriedPoint(pointer, disScreenPos);
    SetMoveTargetPosition((plane ? plane->right * carried.x + plane->up * carried.y : carried) *
                          moveDistanceMap);
    // Sets MoveDrag only after the target call above. The first held frame after a press therefore
    // just stores lastTargetPos, and movement starts with the next.
    OnDragDelegate(pointer);
  }
}

void Vela_TouchScreenMoveObj::SetMoveTargetPosition(Vec3 targetPos) {
  Vec3 offset = targetPos - lastTargetPos;
  // Stored even if the move is refused below, so a blocked distance is not made up later.
  lastTargetPos = targetPos;
  if (m_curDragStatus != EDragStatus::MoveDrag) return;
  const bool isCircle = dragAxis == EDragAxis::XZ_Circle;
  const std::optional<Plane> plane = PlaneOf(isCircle ? EDragAxis::XZ : dragAxis);
  // Removes the part across the plane: on XZ the factor is (1, 0, 1).
  if (plane) offset *= plane->right + plane->up;
  const Vec3 from = m_moveTargetData.position;
  // Comes before the circle, so everyThingMask lifts that limit as well.
  if (limitLayerMask == everyThingMask || !plane) return SetTarget(from + offset);
  if (isCircle) return SetTarget(HeldInCircle(from + offset));
  // Lets the object slide along an edge. On XZ, an offset of (0.3, 0, 0.2) is tried whole, then as
  // (0, 0, 0.2), then as (0.3, 0, 0). If no ray hits, the target stays.
  for (const Vec3 step : {offset, offset * plane->firstTry, offset - offset * plane->firstTry}) {
    if (step != kZero && engine::Physics::Raycast({from + step, plane->probe}, kProbeLength, limitLayerMask))
      return SetTarget(from + step);
  }
}

// Tests the wanted position, not the current one. Otherwise an object on the rim could never move inwards
// again.
Vec3 Vela_TouchScreenMoveObj::HeldInCircle(Vec3 wanted) const {
  const Vec3 outwards = Flat(wanted - centerTrans->Position());
  // With the centre at the origin and a radius of 2, (3, 0, 4) is pulled back to (1.2, 0, 1.6).
  return Length(outwards) < radius ? wanted : wanted - outwards + Normalise(outwards) * radius;
}

void Vela_TouchScreenMoveObj::OnBeginDragDelegate(Vec3 pos) {
  Tell(EDragStatus::BeginDrag, DragMoveEventType::DragBegin, "Drag_Begin", pos);
}

void Vela_TouchScreenMoveObj::OnDragDelegate(Vec3 pos) {
  Tell(EDragStatus::MoveDrag, DragMoveEventType::DragMoving, "Drag_Move", pos);
}

void Vela_TouchScreenMoveObj::OnEndDragDelegate(Vec3 pos) {
  Tell(EDragStatus::EndDrag, DragMoveEventType::DragEnd, "Drag_End", pos);
}

void Vela_TouchScreenMoveObj::Tell(EDragStatus status, const char* name, const char* descriptor,
                                   Vec3 pointer) {
  // Set first, so that code run by the events already finds the new status.
  m_curDragStatus = status;
  EventUtil::DispatchEvent(name, {moveTrans.Get(), pointer});
  EventSystem::goEvent(descriptor, {moveTrans.Get()});
}

void Src_TouchMoveRotate::Describe(Type<Src_TouchMoveRotate>& type) {
  type.Fields<&Src_TouchMoveRotate::targetAngle>();
}

void Src_TouchMoveRotate::OnEnable() {
  EventUtil::AddListener(DragMoveEventType::DragBegin, {this, &Src_TouchMoveRotate::OnDragBegin}, this);
  EventUtil::AddListener(DragMoveEventType::DragEnd, {this, &Src_TouchMoveRotate::OnDragEnd}, this);
}

void Src_TouchMoveRotate::OnDragBegin(const EventArgs& args) {
  // Binds to the first object dragged; later drags of others are ignored, as are all drags once
  // operateEnd is set.
  if (operateEnd || (moveObj && moveObj.Get() != SubjectOf(args))) return;
  moveObj = SubjectOf(args);
  Tween::Rotate(moveObj, targetAngle, kTurnSeconds);
}

void Src_TouchMoveRotate::OnDragEnd(const EventArgs&) {
  // After operateEnd a release leaves the angle as it is.
  if (!operateEnd) Tween::Rotate(moveObj, initAngle, kTurnSeconds);
}

}  // namespace Vela::Drag

DESCRIBED(Vela::Drag::Src_ClickMoveObj);
DESCRIBED(Vela::Drag::Vela_TouchScreenMoveData);
DESCRIBED(Vela::Drag::Vela_TouchScreenMoveObj);
DESCRIBED(Vela::Drag::Src_TouchMoveRotate);
