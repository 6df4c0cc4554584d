// Shared by the components that let a finger move or tap things in the world.
#pragma once

#include <optional>

#include "engine/physics/physics.h"
#include "framework/engine_names.h"

namespace engine {
class PointerEntries;
}

namespace Vela::Drag {

enum class EDragStatus { None, BeginDrag, MoveDrag, EndDrag, CompleteDrag };

// Events sent through EventUtil. The first argument is the dragged object.
struct DragMoveEventType {
  static constexpr char DragBegin[] = "Drag_Begin", DragMoving[] = "Drag_Moving", DragEnd[] = "Drag_End";
};

struct MoveTargetData {
  Vec3 position{}, startPos{};
  float totalTime = 0, lerpTime = 0;
};

// The base of components that move an object to where the finger wants it.
class DragMover : public Component {
 public:
  EDragStatus curDragStatus() const { return m_curDragStatus; }

  float followMoveSpeed = 5;
  Ref<SceneObject> handleObj, moveTrans;  // null: its own object

  static void Describe(Type<DragMover>& type);

 protected:
  void DefaultToOwnObject();
  void ResetRecords(Vec3 position);
  void SetTarget(Vec3 target);  // an unchanged target doesn't restart the movement
  bool HasArrived() const;
  Vec3 Ease(float seconds);  // returns the new position

  MoveTargetData m_moveTargetData, m_moveCurData;
  EDragStatus m_curDragStatus = EDragStatus::None;
};

// The base of a scene's common settings: the instance that woke or was enabled last applies.
template <class T>
class CommonSettings : public Component {
 public:
  static inline Ref<T> instance;

  void OnWake() override { instance = static_cast<T*>(this); }
  void OnEnable() override { instance = static_cast<T*>(this); }
};

// These use the main camera. A screen point's z is its depth; the last two throw without a camera.
std::optional<engine::RaycastHit> HitUnder(Vec2 pointer, engine::LayerMask layers);
Vec3 ScreenOffset(Vec3 point, Vec2 pointer);  // from the pointer to where `point` appears on the screen
Vec3 CarriedPoint(Vec2 pointer, Vec3 screenOffset);

// Removes all listeners from the object's PointerEntries and returns it. If the object has none, this uses
// the PointerEntries of `handle`, and adds it if necessary.
engine::PointerEntries& TakePointerEntries(const SceneObject* object, SceneObject* handle);

}  // namespace Vela::Drag
