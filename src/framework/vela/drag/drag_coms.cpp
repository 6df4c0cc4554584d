/*
 * Implements how a picked item is carried, scaled, flown and dropped. The behaviours share
 * bl_allowMove in DragCom_Assemble: dropping and absorbing clear it, and DragCom_Move then
 * switches itself off. DragCom_Assemble has to be on the item for this, while DragCom_Data is
 * optional.
 */
#include "framework/vela/drag/drag_coms.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/input/input.h"
#include "engine/physics/rigid_body.h"
#include "framework/vela/drag/drag_common.h"

using engine::Input;

namespace {

constexpr float kLineScale = 0.2f;
constexpr float kAbsorbReach = 0.2f;

float DistanceTo(const SceneObject* item, Vec3 place) { return Length(Flat(place - item->Position())); }
void LetFall(SceneObject* item) { item->Add<engine::RigidBody>()->SetLocks(engine::kLockRotation); }

}  // namespace

Vec3 SlerpPoint(Vec3 from, Vec3 to, float t) {
  // A zero vector has no direction to rotate, so the points are interpolated in a straight line.
  if (Normalise(from) == kZero || Normalise(to) == kZero || t >= 1) return Lerp(from, to, t);
  const Quat turn = engine::Slerp(kNoRotation, engine::FromToRotation(from, to), t);
  // Halfway from (2, 0, 0) to (0, 0, 4), the direction has turned by 45 degrees and the distance
  // is 3.
  return turn * Normalise(from) * Lerp(Length(from), Length(to), t);
}

void DragCom_Assemble::Dispose() {
  // DragCom_Assemble and DragCom_Data don't derive from DragCom_Base, so they stay on the item.
  for (DragCom_Base* behaviour : Object()->GetAll<DragCom_Base>()) Destroy(behaviour);
}

void DragCom_Move::OnStart() {
  _objMinusPos = Vela::Drag::ScreenOffset(Object()->Position(), Input::PointerPosition());
  data = Get<DragCom_Data>();
}

void DragCom_Move::OnFrame() {
  if (!Need<DragCom_Assemble>()->bl_allowMove) SetEnabled(false);
  Vec3 place = Vela::Drag::CarriedPoint(Input::PointerPosition(), _objMinusPos);
  const Ref<engine::Camera> camera = engine::Camera::Main();
  // Raises or lowers the item. Also moves it along z, so that it stays at about the finger's height on the
  // screen.
  if (const Vec3 sight = place - camera->Object()->Position(); data && data->highY != 0 && sight.y != 0) {
    // With place.y 2 and highY 1.5 the rise is 1. If sight is (0, -8, 8), z changes by -1, which
    // keeps the item on the same line of sight.
    const float rise = place.y * (data->highY - 1);
    place += Vec3(0, rise, rise * sight.z / sight.y);
  }
  Object()->SetPosition(place);
}

void DragCom_DropDown::OnFrame() {
  if (Input::PointerHeld()) return;
  // Otherwise DragCom_Move would go on placing the item at the pointer while it falls.
  Need<DragCom_Assemble>()->bl_allowMove = false;
  LetFall(Object());
  SetEnabled(false);
}

void DragCom_Line::showLine() {
  if (!_line) return;
  _line->SetLocalScale(_line->LocalScale() * kLineScale);
  _line->SetParent(Object());
  const engine::SharedMesh& mesh = _line->Need<engine::Renderer>()->GetMesh();
  if (mesh) _line->SetLocalPosition(mesh->LocalBounds().Extents() * _line->LocalScale() * Vec3(-1, -1, 1));
}

Routine DragCom_AbsorbToDestPos::Settle() {
  co_await Until([this] { return DistanceTo(Object(), _destPos) <= kAbsorbReach; });
  Need<DragCom_Assemble>()->bl_allowMove = false;
  for (float t = 0; t < 1;) {
    t += Time::FrameSeconds();
    const Vec3 place = Object()->Position();
    // Each step starts from the place reached so far, and the target takes the item's present
    // height, so the pull is towards x and z.
    Object()->SetPosition(SlerpPoint(place, {_destPos.x, place.y, _destPos.z}, t));
    co_await NextFrame();
  }
  // The body is added after the loop, so that physics doesn't act on the item while it is being
  // moved.
  LetFall(Object());
}

Routine DragCom_FlyToDestPos::Fly() {
  const Vec3 start = Object()->Position();
  const Quat startRotation = Object()->Rotation();
  for (float t = 0; t < 1;) {
    co_await NextFrame();
    t += Time::FrameSeconds();
    Object()->SetPosition(Lerp(start, _destPos, t));
    if (_destEulerAngle != kZero)
      Object()->SetRotation(engine::Slerp(startRotation, Euler(_destEulerAngle), t));
  }
  // Added only now, because DragCom_Move measures the offset to the pointer when it starts, and
  // that has to be where the flight ends.
  Add<DragCom_Move>();
}

void DragCom_Scale::OnStart() {
  data = Get<DragCom_Data>();
  // Reads x alone, as OnFrame sets one value for all three axes.
  _objOriScale = Object()->LocalScale().x;
  _distBetweenOriPosAndDestPos = DistanceTo(Object(), _destPos);
}

void DragCom_Scale::OnFrame() {
  // data->finalScale just switches the scaling on. The scale it aims for is _finalScale.
  if (!data || data->finalScale == 0) return;
  // Progress is 0 at the starting distance and 1 at the destination: from scale 1 to 3, half the
  // distance gives 2.
  const float progress = 1 - ShareOf(DistanceTo(Object(), _destPos), _distBetweenOriPosAndDestPos);
  Object()->SetLocalScale(Vec3(_objOriScale + progress * (_finalScale - _objOriScale)));
}
