#pragma once

#include <functional>
#include <vector>

#include "framework/vela/drag/drag_common.h"

namespace Vela::Drag {

enum class EAutoResetPositionType { None, IntervalDistance, InputWidth };
DESCRIBED_ENUM(EAutoResetPositionType, None, IntervalDistance, InputWidth)

// Lays out the children of `moveTrans` in a row, which the finger scrolls and which glides on when released.
// Its owner calls SetScrollType and ResetObjList at the start and after adding items, and UpdateObjList after
// removing some.
class Vela_ScrollDragObj : public DragMover {
 public:
  using Widths = std::vector<float>;
  using Action = std::function<void()>;

  Vela_ScrollDragObj* SetScrollType(EAutoResetPositionType type, Widths list);
  Vela_ScrollDragObj* SetSizeList(Widths list);

  // Places the items at once; hidden items are destroyed.
  void ResetObjList();
  void ResetIntervalDistanceObjList();
  void ResetInputWidthObjList(const Widths& widths);
  // The visible items slide to their positions, then `act` runs.
  void UpdateObjList(Action act);
  void UpdateIntervalDistanceObjList(Action act);
  void UpdateInputWidthObjList(const Widths& widths, Action act);

  engine::LayerMask layerMask = 0;
  float followMoveDistanceRatio = 5;  // how far the row moves for each unit that the finger moves
  float tweenFactor = 0;              // share of its speed that the glide loses per second
  Ref<SceneObject> containTrans;      // its scale is the size of the visible area
  EAutoResetPositionType autoResetPosition = EAutoResetPositionType::InputWidth;
  Vec3 IntervalDistance = kRight;
  Vec3 moveDirection = -kRight;
  bool isMoving = false;
  bool _canMove = false;

  static void Describe(Type<Vela_ScrollDragObj>& type);
  void OnStart() override;
  void OnFrame() override;

 protected:
  virtual void TouchInput();
  virtual void SetMoveTargetPosition(Vec3 point);

 private:
  struct Slot {
    Ref<SceneObject> item;
    Vec3 place;
    float width = 0;
  };

  void TakeInitialData();
  bool HasLeftTheTap(Vec3 point) const;
  Vec3 FixMoveTargetPosition(Vec3 target) const;
  void Move();
  void SlowDown();
  Routine MoveEnd();

  std::vector<Slot> SlotsByInterval();
  std::vector<Slot> SlotsByWidth(const Widths& widths);
  void Place(const std::vector<Slot>& slots);
  void Slide(const std::vector<Slot>& slots, Action act);
  void ComputeRange(const Widths* widths);

  Vec3 lastTargetPos{}, downPos{};  // the finger's last position, and where it went down
  Vec3 moveNodeInitPos{}, moveNodeMinPos{}, moveNodeMaxPos{};
  bool isStart = false;  // the initial positions have been stored
  std::optional<Widths> widthList;
  std::vector<Slot> itemsDir;  // remembers the width of each item for UpdateObjList
  float failTweenFactor = 1;   // multiplies the speed of the row; falls during the glide
  bool enterTween = false;     // the glide is set up
  float tweenLastTime = 0;
  RoutineHandle cor_MoveEnd;
};

}  // namespace Vela::Drag
