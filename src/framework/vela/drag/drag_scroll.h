#pragma once

#include <vector>

#include "framework/engine_names.h"

// All items that were ever picked. They are found by the name of one of their descendants.
class DragController {
 public:
  static inline PerRun<std::vector<Ref<SceneObject>>> DragObjList;

  static void AddDragObjToList(SceneObject* dragObj) { DragObjList->push_back(dragObj); }
  static SceneObject* GetDragObjByName(std::string_view name);
  static SceneObject* GetDragObjContainName(std::string_view name);
};

// A board with items. The board is the descendant "板子"; the items are the children of "道具层". A drag on
// the board scrolls the items; a press on an item picks it.
class DragScroll : public Component {
 public:
  void AddDragCom(SceneObject* dragObj);

  bool dragAndDisappear = false;   // the board disappears after a pick
  int dragHitAndDisappearNum = 0;  // the board disappears after this many picks; 0: never
  float highY = 0;                 // multiplies the height of a carried item; 0: unchanged
  bool bl_showLine = false;
  bool bl_reposition = false;  // the remaining items close the gap
  float scrollSpd = 4;
  bool bl_justClick = false, bl_playDropDown = false, bl_drag = false;
  bool bl_absorbToDest = false, bl_flyToDest = false;
  std::vector<Vec3> destPosList, destRotationList;  // in the order of picking
  float finalScale = 0;

  static void Describe(Type<DragScroll>& type);
  void OnEnable() override { StartRoutine(Appear()); }
  void OnStart() override;
  void OnFrame() override;

 private:
  void RecordPositions();
  void Pick(SceneObject* item);
  void AddDestination(SceneObject* item);
  Routine Reposition();
  Routine Appear();
  Routine Disappear();

  Ref<SceneObject> _itemLayerTs, _boardObj;
  Vec2 posOri{};  // the pointer's last position
  bool isScrolling = false;
  std::vector<Vec3> objPosList;  // the items' positions, from left to right; not changed by a pick
  int dragedNum = 0;
};
