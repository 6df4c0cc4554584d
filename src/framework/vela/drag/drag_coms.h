// Behaviours of an item once it has been picked from a DragScroll. The DragScroll's fields select them.
#pragma once

#include "framework/engine_names.h"

// Interpolates around the world's origin: the direction rotates, and the distance changes linearly.
Vec3 SlerpPoint(Vec3 from, Vec3 to, float t);

class DragCom_Base : public Component {};

// Marks a picked item.
class DragCom_Assemble : public Component {
 public:
  void Dispose();  // removes all its behaviours

  bool bl_allowMove = true;
};

class DragCom_Data : public Component {
 public:
  float highY = 0, finalScale = 0;  // 0: not set
};

class DragCom_JustClick : public DragCom_Base {
 public:
  void OnStart() override { Destroy(Object()); }
};

// Follows the finger.
class DragCom_Move : public DragCom_Base {
 public:
  void OnStart() override;
  void OnFrame() override;

 private:
  Vec3 _objMinusPos{};
  Ref<DragCom_Data> data;
};

// Falls when the finger lets go.
class DragCom_DropDown : public DragCom_Base {
 public:
  void OnFrame() override;
};

class DragCom_Line : public DragCom_Base {
 public:
  void showLine();  // does nothing yet, because nothing sets `_line`

  Ref<SceneObject> _line;
};

// Once the item is carried near its destination, moves it there and drops it.
class DragCom_AbsorbToDestPos : public DragCom_Base {
 public:
  DragCom_AbsorbToDestPos* SetDestPos(Vec3 pos) {
    _destPos = pos;
    return this;
  }
  void OnStart() override { StartRoutine(Settle()); }

 private:
  Routine Settle();

  Vec3 _destPos{};
};

// Flies to its destination, then follows the finger.
class DragCom_FlyToDestPos : public DragCom_Base {
 public:
  DragCom_FlyToDestPos* SetDestPos(Vec3 pos) {
    _destPos = pos;
    return this;
  }
  DragCom_FlyToDestPos* SetDestEnlerAngle(Vec3 eulerAngle) {  // zero: it doesn't turn
    _destEulerAngle = eulerAngle;
    return this;
  }
  void OnStart() override { StartRoutine(Fly()); }

 private:
  Routine Fly();

  Vec3 _destPos{}, _destEulerAngle{};
};

// Approaches its final scale as it nears its destination.
class DragCom_Scale : public DragCom_Base {
 public:
  DragCom_Scale* SetDestPos(Vec3 pos) {
    _destPos = pos;
    return this;
  }
  DragCom_Scale* SetFinalScale(float scale) {
    _finalScale = scale;
    return this;
  }
  void OnStart() override;
  void OnFrame() override;

 private:
  Vec3 _destPos{};
  float _objOriScale = 1, _distBetweenOriPosAndDestPos = 0, _finalScale = 0;
  Ref<DragCom_Data> data;
};
