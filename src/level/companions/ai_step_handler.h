#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/engine_names.h"

class Com_AI;
class JudgeInteractionUseCell;
class JudgeInteractionUseObj;
class Src_PlayerControl;

using CellJudges = std::vector<std::shared_ptr<JudgeInteractionUseCell>>;
using ObjJudges = std::vector<std::shared_ptr<JudgeInteractionUseObj>>;

// If companions can help with a day's work (a step), the step's Init adds the two handlers below and sets
// their locations. When a handler starts, it adds a Com_AI to each role of its kind, with a check for
// every location that is set:
//
//   Add<AIStepHandler_Dog>()->SetClearBagLocation(can, pieces)->SetCollectItem(pieces);
//
// Set at least one location: a companion without a check never works, but only trails the player.
class AIStepHandler : public Component {
 public:
  // `container` is the parent of the loose pieces.
  AIStepHandler* SetClearBagLocation(SceneObject* trigger, SceneObject* container);
  AIStepHandler* SetClearBagLocation(std::vector<Vec3> positions, SceneObject* container);
  AIStepHandler* SetSupplyLocation(SceneObject* trigger, bool finalNeedFull);
  AIStepHandler* SetCollectItem(SceneObject* container);
  AIStepHandler* SetHandLocation(SceneObject* toolBox);
  AIStepHandler* SetJudgeInteractionUseCell(CellJudges judges);
  AIStepHandler* SetJudgeInteractionUseObj(ObjJudges judges);
  AIStepHandler* SetCutGrassWallWork(SceneObject* workArea);
  AIStepHandler* SetFollowTarget(SceneObject* target);

 protected:
  Com_AI* AddAI(Src_PlayerControl* role, bool dumpsAtOnce, float collectWaitSeconds) const;

  Ref<SceneObject> _followTargetTs;
  Ref<SceneObject> _workTriggerAreaTs;

 private:
  Ref<SceneObject> _clearBagLocationTs;
  std::optional<std::vector<Vec3>> _list_clearBagLocationTs;
  Ref<SceneObject> _cleanBagItemContainerTs;
  Ref<SceneObject> _supplyLocationTs;
  bool _supplyFinalNeedFull = false;
  Ref<SceneObject> _collectItemContainerTs;
  Ref<SceneObject> _toolBoxLocationTs;
  CellJudges _judgeUseCellList;
  ObjJudges _judgeUseObjList;
};

// Handles friends and employees, and the player in automatic play. An employee who is hired during the day
// only starts to work the next day.
class AIStepHandler_GirlFriend : public AIStepHandler {
 public:
  void OnStart() override;
};

// In a chain, call this class's own setters first, because the others return the base class.
class AIStepHandler_Dog : public AIStepHandler {
 public:
  AIStepHandler_Dog* SetAddGrassWork() { return Open(_isOpen_dogAddGrassWork); }
  AIStepHandler_Dog* SetDogPolishWork() { return Open(_isOpen_dogPolishWork); }
  AIStepHandler_Dog* SetDogCheckTilingFurniture() { return Open(_isOpen_dogCheckTilingFurniture); }
  AIStepHandler_Dog* SetDogShovelWork() { return Open(_isOpen_dogShovelWork); }
  AIStepHandler_Dog* SetNoHideBones() { return Open(_noHideBones); }

  void OnStart() override;

 private:
  AIStepHandler_Dog* Open(bool& option) {
    option = true;
    return this;
  }

  bool _isOpen_dogAddGrassWork = false;
  bool _isOpen_dogPolishWork = false;
  bool _isOpen_dogCheckTilingFurniture = false;
  bool _isOpen_dogShovelWork = false;
  bool _noHideBones = false;
};
