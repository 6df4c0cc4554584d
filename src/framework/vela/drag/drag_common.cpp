/*
 * Holds the movement and screen calculations shared by things a finger can drag or tap. DragMover
 * keeps a target and a current record: SetTarget plans a straight move from the current position,
 * and Ease advances it by a time step. ScreenOffset and CarriedPoint work as a pair: an offset
 * taken when the touch begins, added to later pointer positions, gives the point the finger has
 * carried the object to.
 */
#include "framework/vela/drag/drag_common.h"

#include <stdexcept>

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/interface/pointer.h"

namespace Vela::Drag {
namespace {

constexpr float kRayLength = 1000;

const engine::Camera& MainCamera() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) throw std::runtime_error("the scene has no main camera");
  return *camera;
}

}  // namespace

void DragMover::Describe(Type<DragMover>& type) {
  type.Fields<&DragMover::followMoveSpeed, &DragMover::handleObj, &DragMover::moveTrans>();
}

void DragMover::DefaultToOwnObject() {
  if (!handleObj) handleObj = Object();
  if (!moveTrans) moveTrans = Object();
}

void DragMover::ResetRecords(Vec3 position) {
  // Target and current position are equal after this, so HasArrived is true until a new target is
  // set.
  m_moveTargetData = m_moveCurData = {.position = position, .startPos = position};
}

void DragMover::SetTarget(Vec3 target) {
  const bool isSame = engine::SamePosition(m_moveTargetData.position, target);
  m_moveTargetData.position = target;
  if (isSame) return;
  m_moveTargetData.startPos = m_moveCurData.position;
  // A way of 10 at the default speed of 5 takes 2 seconds. It is measured from the current
  // position, so a new target in mid-move causes no jump.
  m_moveTargetData.totalTime = Distance(m_moveCurData.position, target) / followMoveSpeed;
  m_moveTargetData.lerpTime = 0;
}

bool DragMover::HasArrived() const {
  return engine::SamePosition(m_moveCurData.position, m_moveTargetData.position);
}

Vec3 DragMover::Ease(float seconds) {
  MoveTargetData& target = m_moveTargetData;
  target.lerpTime += seconds;
  // When totalTime is 0, the test fails and the division is skipped. The last step returns the
  // target itself, without rounding errors.
  m_moveCurData.position = target.lerpTime < target.totalTime
                               ? Lerp(target.startPos, target.position, target.lerpTime / target.totalTime)
                               : target.position;
  return m_moveCurData.position;
}

std::optional<engine::RaycastHit> HitUnder(Vec2 pointer, engine::LayerMask layers) {
  const engine::Camera* camera = engine::Camera::Main();
  return camera ? engine::Physics::Raycast(camera->ScreenToRay(pointer), kRayLength, layers) : std::nullopt;
}

Vec3 ScreenOffset(Vec3 point, Vec2 pointer) { return MainCamera().WorldToScreen(point) - Vec3(pointer, 0); }

Vec3 CarriedPoint(Vec2 pointer, Vec3 screenOffset) {
  return MainCamera().ScreenToWorld(Vec3(pointer, 0) + screenOffset);
}

engine::PointerEntries& TakePointerEntries(const SceneObject* object, SceneObject* handle) {
  auto* entries = object->Get<engine::PointerEntries>();
  if (!entries) entries = handle->GetOrAdd<engine::PointerEntries>();
  entries->RemoveAll();
  return *entries;
}

}  // namespace Vela::Drag

DESCRIBED(Vela::Drag::DragMover);
