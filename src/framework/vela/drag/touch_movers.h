// Picking and placing: a tapped item flies to its place, and can then be moved by dragging anywhere on the
// screen.
#pragma once

#include "framework/vela/drag/drag_common.h"
#include "framework/vela/event_util.h"

namespace Vela::Drag {

enum class EDragAxis { None, XY, XZ, YZ, XZ_Circle };
DESCRIBED_ENUM(EDragAxis, None, XY, XZ, YZ, XZ_Circle)

// Moves the first successfully clicked object to `targetMoveTrans`. If it has a Vela_TouchScreenMoveObj, the
// player can then drag it.
class Src_ClickMoveObj : public Component {
 public:
  Ref<SceneObject> targetMoveTrans;
  float moveTime = 0.5f;
  Vec3 mulScale = kOne;
  Ref<SceneObject> moveObj;
  bool operateEnd = false;

  static void Describe(Type<Src_ClickMoveObj>& type);
  void OnEnable() override;
  void OnDisable() override { EventUtil::RemoveListener(this); }

 protected:
  virtual void OnClickDown(const EventArgs& args);
  virtual void OnClickUp(const EventArgs& args);
  virtual void OnClickSuccess(const EventArgs& args);

 private:
  void HandOver(const SceneObject* item);
};

class Vela_TouchScreenMoveData : public CommonSettings<Vela_TouchScreenMoveData> {
 public:
  virtual void SetCircleData(EDragAxis axis, SceneObject* centre, float r);

  float followMoveSpeed = 10, moveDistanceMap = 1;
  engine::LayerMask limitLayerMask = engine::kAllLayers;
  EDragAxis dragAxis = EDragAxis::XZ;
  Ref<SceneObject> centerTrans;
  float radius = -1;

  static void Describe(Type<Vela_TouchScreenMoveData>& type);
};

class Vela_TouchScreenMoveObj : public DragMover {
 public:
  static constexpr engine::LayerMask everyThingMask = engine::kAllLayers >> 1;  // means no limit

  Vela_TouchScreenMoveObj() { followMoveSpeed = 10; }

  void CanMove();  // lets the finger move it from now on
  void CanNotMove() { canMove = false; }
  virtual void SetCircleData(EDragAxis axis, SceneObject* centre, float r);
  bool HitPos(Vec3 pos) const { return true; }

  float moveDistanceMap = 1;  // how far it moves for each unit that the finger moves
  bool useCommonConf = true;
  engine::LayerMask limitLayerMask = engine::kAllLayers;  // it can't move off the colliders of these layers
  EDragAxis dragAxis = EDragAxis::XZ;
  Ref<SceneObject> centerTrans;
  float radius = -1;  // 0 or less: taken from the centre's mesh
  bool canMove = true;

  static void Describe(Type<Vela_TouchScreenMoveObj>& type);
  void OnStart() override;
  void OnFrame() override;

 protected:
  virtual void SetConfData();
  virtual void TouchInput();
  virtual void OnBeginDragDelegate(Vec3 pos);
  virtual void OnDragDelegate(Vec3 pos);
  virtual void OnEndDragDelegate(Vec3 pos);
  virtual void SetMoveTargetPosition(Vec3 targetPos);

 private:
  Vec3 HeldInCircle(Vec3 wanted) const;
  void Tell(EDragStatus status, const char* name, const char* descriptor, Vec3 pointer);

  Vec3 disScreenPos{};
  Vec3 lastTargetPos{};
};

// Rotates the first dragged object for as long as the drag lasts.
class Src_TouchMoveRotate : public Component {
 public:
  Vec3 targetAngle{0, 0, 90};
  Ref<SceneObject> moveObj;
  bool operateEnd = false;

  static void Describe(Type<Src_TouchMoveRotate>& type);
  void OnStart() override { initAngle = Object()->EulerAngles(); }
  void OnEnable() override;
  void OnDisable() override { EventUtil::RemoveListener(this); }

 private:
  void OnDragBegin(const EventArgs& args);
  void OnDragEnd(const EventArgs& args);

  Vec3 initAngle{};
};

}  // namespace Vela::Drag
