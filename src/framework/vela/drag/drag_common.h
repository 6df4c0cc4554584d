// What the components share that let a finger move or tap things in the world.
#pragma once

#include <optional>

#include "engine/physics/physics.h"
#include "framework/engine_names.h"

namespace engine {
class PointerEntries;
}

namespace Vela::Drag {

enum class EDragStatus { None, BeginDrag, MoveDrag, EndDrag, CompleteDrag };

// On the string bus, with the object and the pointer.
struct DragMoveEventType {
  static constexpr char DragBegin[] = "Drag_Begin", DragMoving[] = "Drag_Moving", DragEnd[] = "Drag_End";
};

struct MoveTargetData {
  Vec3 position{}, startPos{};
  float totalTime = 0, lerpTime = 0;
};

// The base of those who take an object from where it is to where the finger wants it.
class DragMover : public Component {
 public:
  EDragStatus curDragStatus() const { return m_curDragStatus; }

  float followMoveSpeed = 5;
  Ref<SceneObject> handleObj, moveTrans;  // none: its own object

  static void Describe(Type<DragMover>& type);

 protected:
  void DefaultToOwnObject();
  void ResetRecords(Vec3 position);
  void SetTarget(Vec3 target);  // the same one again leaves the running ease alone
  bool HasArrived() const;
  Vec3 Ease(float seconds);  // gives the new place

  MoveTargetData m_moveTargetData, m_moveCurData;
  EDragStatus m_curDragStatus = EDragStatus::None;
};

// The base of a scene's common settings: those that woke or were enabled last hold.
template <class T>
class CommonSettings : public Component {
 public:
  static inline Ref<T> instance;

  void OnWake() override { instance = static_cast<T*>(this); }
  void OnEnable() override { instance = static_cast<T*>(this); }
};

// These go by the main camera. A screen point's z is its depth; the last two throw without a camera.
std::optional<engine::RaycastHit> HitUnder(Vec2 pointer, engine::LayerMask layers);
Vec3 ScreenOffset(Vec3 point, Vec2 pointer);  // from the pointer to where the point is seen
Vec3 CarriedPoint(Vec2 pointer, Vec3 screenOffset);

// Those of the object, or else new ones on the handle; emptied.
engine::PointerEntries& TakePointerEntries(const SceneObject* object, SceneObject* handle);

}  // namespace Vela::Drag
