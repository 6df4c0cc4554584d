// Things with a collider that the finger picks up and carries over the ground. When released, they return.
#pragma once

#include "engine/interface/pointer.h"
#include "framework/vela/drag/drag_common.h"

namespace Vela::Drag {

// Vela_MoveDragObj copies these values in OnStart if its useCommonConf is set, so a later change
// here does not reach an object that has already started.
class Vela_DragData : public CommonSettings<Vela_DragData> {
 public:
  engine::LayerMask layerMask = 0;
  float followMoveSpeed = 30;
  bool useHeightOffset = true;
  float moveHeightOffset = 2, moveHeightValue = 3;

  static void Describe(Type<Vela_DragData>& type);
};

// If the shared instance has this type, Vela_MoveScaleDragObj takes its two scale values from it
// as well.
class Vela_DragScaleData : public Vela_DragData {
 public:
  // Factor on the initial scale, per axis. At 1 an axis keeps its size.
  Vec3 mulScale = kOne;
  float scaleSpeed = 1;

  static void Describe(Type<Vela_DragScaleData>& type);
};

class Vela_BaseDragObj : public DragMover {
 public:
  engine::LayerMask layerMask = 0;  // layers of the ground
  bool isWorldPos = true;
  bool canMove = false;

  static void Describe(Type<Vela_BaseDragObj>& type);
  void OnStart() override;
  void OnFrame() override;

 protected:
  virtual void OnBeginDragDelegate(const engine::PointerEvent& pointer);
  virtual void OnDragDelegate(const engine::PointerEvent& pointer);
  virtual void OnEndDragDelegate(const engine::PointerEvent& pointer);
  // Receives the ground point under the pointer. The base class sets no target from it, so moving
  // is up to the derived class.
  virtual void SetMoveTargetPosition(Vec3 point) {}
  // In the same space in which OnFrame writes, so that records and writes agree.
  Vec3 Place() const { return isWorldPos ? moveTrans->Position() : moveTrans->LocalPosition(); }
};

class Vela_MoveDragObj : public Vela_BaseDragObj {
 public:
  bool useHeightOffset = true;  // true: carried moveHeightOffset above the ground; false: at moveHeightValue
  float moveHeightOffset = 2, moveHeightValue = 2;
  bool useCommonConf = true;

  static void Describe(Type<Vela_MoveDragObj>& type);
  void OnStart() override;

 protected:
  void OnBeginDragDelegate(const engine::PointerEvent& pointer) override;
  void OnDragDelegate(const engine::PointerEvent& pointer) override;
  void OnEndDragDelegate(const engine::PointerEvent& pointer) override;
  void SetMoveTargetPosition(Vec3 point) override;
  virtual void SetConfData();

  // While false, all three drag handlers return at once: no new status, target or event.
  bool m_canDrag = true;
  Vec3 m_initPosition{};
};

// Grows while it is carried.
class Vela_MoveScaleDragObj : public Vela_MoveDragObj {
 public:
  Vec3 mulScale = kOne;
  float scaleSpeed = 1;
  bool canScale = false;

  static void Describe(Type<Vela_MoveScaleDragObj>& type);
  void OnStart() override;
  void OnFrame() override;

 protected:
  void SetConfData() override;

 private:
  Vec3 m_initScale = kOne, targetScale = kOne;
  Vec3 subScaleSpeed{};  // per second
};

}  // namespace Vela::Drag
