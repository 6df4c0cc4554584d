#pragma once

#include <optional>
#include <vector>

#include "level/companions/ai_step_handler.h"

class AICom_BehaviourBase;
class AICom_CheckCleanBag;
class AICom_CheckCleanBagBase;
class AICom_CheckCleanBagImmediate;
class AICom_CheckFollow;
class AICom_CheckHand;
class AICom_CheckNeedCollect;
class AICom_CheckSupply;
class AIWorkCom_Base;

// Trails the player: before the work has begun, and when nothing is left to do.
class AICom_GameEndBehaviour : public Component {
 public:
  void OnStart() override;

 private:
  Routine TrailPlayer();
  bool HoldsTool() const;
  Vec3 PlaceBesidePlayer() const;
  bool IsLeftBehind() const;
  void TurnTool() const;
};

// The AI of a worker that nobody steers. Every few frames, it sends the worker where the most urgent check
// (see ai_checks.h) needs it, or else lets it work.
class Com_AI : public Component {
 public:
  static constexpr int kFramesPerSelection = 4;
  static float SelectionSeconds() { return kFramesPerSelection * Time::FrameSeconds(); }

  // Call these right after adding the component. Null locations and false flags are ignored.

  Com_AI* SetRole(Src_PlayerControl* role);
  Com_AI* SetClearBagLocation(SceneObject* trigger, SceneObject* container, bool isImmediate);
  Com_AI* SetClearBagLocation(const std::optional<std::vector<Vec3>>& positions, SceneObject* container,
                              bool isImmediate);
  Com_AI* SetSupplyLocation(SceneObject* trigger, bool finalNeedFull);
  Com_AI* SetJudgeInteractionUseCell(CellJudges judges);
  Com_AI* SetJudgeInteractionUseObj(ObjJudges judges);
  Com_AI* SetCheckNeedCollect(SceneObject* container, float waitSeconds);
  Com_AI* SetHandLocation(SceneObject* toolBox);
  Com_AI* SetFollowTarget(SceneObject* target);
  Com_AI* SetDogAddGrassWork(bool isOpen);  // call this and the next three after setting the judges
  Com_AI* SetDogPolishWork(bool isOpen);
  Com_AI* SetDogShovelWork(bool isOpen);
  Com_AI* SetCutGrassWallWork(SceneObject* workArea);

  void CheckWorkCompleted();  // ends the checks; some first do what is left, such as emptying the pack

  void OnStart() override;
  void OnLateFrame() override;

 private:
  template <class Check>
  Check* AddCheck(Ref<Check>& slot);
  AICom_CheckCleanBagBase* AddCleanBagCheck(SceneObject* container, bool isImmediate);
  template <class Work>
  Work* AddCellWork();

  Routine CheckBehaviourCanBegin();
  void TrailPlayer();
  void Select();
  std::optional<Vec3> ChooseErrand();  // where the most urgent check sends the role; also updates that check
  template <class Marker>
  bool Needs(const AICom_BehaviourBase* check) const;
  void EndWork();

  bool _hasBegin = false;
  Ref<Src_PlayerControl> _role;
  CellJudges _judgeCellList;
  ObjJudges _judgeObjList;
  Ref<AICom_CheckCleanBag> _aiCom_checkCleanBag;
  Ref<AICom_CheckCleanBagImmediate> _aiCom_checkCleanBagImmediate;
  Ref<AICom_CheckNeedCollect> _aiCom_checkNeedCollect;
  Ref<AICom_CheckSupply> _aiCom_checkSupply;
  Ref<AICom_CheckHand> _aiCom_checkHand;
  Ref<AICom_CheckFollow> _aiCom_checkFollow;
  std::vector<Ref<AICom_BehaviourBase>> _list_aiCom_Check;
  Ref<AICom_GameEndBehaviour> _aiCom_gameEndBehaviour;
  Ref<AIWorkCom_Base> _aiWorkCom;
  int _intervalTimeNum = 0;
};
