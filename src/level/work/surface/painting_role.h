#pragma once

#include "framework/engine_names.h"
#include "level/progress/cell_set.h"

namespace engine {
class PaintBrush;
}
class BaseStepClass;
class JudgeInteractionUseCell;
class Src_BaseRoleControl;
class Src_PaintContinuityDecal;

// What all have in common who paint a floor (polish, cement, pool): a brush with a joined trail, checker
// points that feel for work below it, and a change between working and pausing that takes a moment.
// On the worker's object.
class PaintingRole : public Component {
 public:
  using Grids = std::vector<std::shared_ptr<JudgeInteractionUseCell>>;  // one for each room

  virtual void SelfUpdate() = 0;       // every frame
  virtual void SelfFixedUpdate() = 0;  // every physics step
  virtual void SelfOnTriggerEnter(Collider* other) {}
  virtual void SelfOnTriggerExit(Collider* other) {}
  virtual void ArrowUpdate() {}  // the player's
  virtual void SwitchOff() = 0;  // the work is over
  virtual void AIUpdate() {}     // steers a worker who has no Com_AI

  void SetPaintToolAngle(float nextRY);  // the way the worker faces
  RoutineHandle Delay(float seconds, std::function<void()> action);
  void StopFallPaintIn() { m_fallIn.Stop(); }

  void OnLateFrame() override;
  void OnDebugGui() override;

 protected:
  // Shows the brush; the checkers are the shown children of its child of that name. Again for another brush.
  void TakeBrush(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids, engine::PaintBrush* brush,
                 std::string_view checkersName);

  const JudgeInteractionUseCell* GridUnderfoot() const;  // none outside the rooms
  void ReadCheckers();
  virtual float FeelingRadius() const { return 0; }  // within it, no cell slips through between the checkers
  virtual void OnWorkBelow(Vec3 checker) {}          // its cell isn't done
  int OwnCellCount() const;
  void MarkEllipse(float shareOfBrush);  // in every grid

  // One change at a time waits for its moment; then ChangeState decides.
  void StartChange(float waitSeconds) { secondsToChange_ = waitSeconds; }
  void CancelChange() { secondsToChange_.reset(); }
  bool IsChangePending() const { return secondsToChange_.has_value(); }
  virtual void ChangeState() = 0;
  void RestartFallPaintIn(float seconds);  // then `canCutFallPaintAni`; with 0 at once

  // Finding the work that is left. `from` is where the worker, or his tool, is.
  JudgeInteractionUseCell* OpenGrid() const;  // the first that has some
  bool MayBeSteered() const;                  // his planner is on and running, and the work is under way
  bool ChooseTargetCell(const JudgeInteractionUseCell& grid, Vec3 from);  // false when there is none
  void PointAtWorkLeft(Vec3 from);  // the player's arrow, once he has been idle for a while
  bool PointAtUpgrades();           // while that guide is due
  void NoteStroke();                // who works needs no arrow

  Ref<BaseStepClass> stepLogic;
  Ref<Src_BaseRoleControl> role;
  Grids m_judgeInteractionUseCell;
  int sortId = 0;  // the owner of the cells it marks
  Ref<engine::PaintBrush> curPaintTool;
  Ref<Src_PaintContinuityDecal> paintContinuityDecal;
  bool m_isAllPaintCheckColor = false;     // every checker lies on a cell that is done
  bool m_isCenterPaintCheckColor = false;  // the first does
  bool canCutFallPaintAni = false;
  std::optional<GridCell> targetCell;  // of the planner or the arrow
  Vec3 targetCellPos{};

 private:
  std::vector<Ref<SceneObject>> areaCheckerCellList;
  std::optional<float> secondsToChange_;  // no routine: a brush at work asks anew in most steps
  RoutineHandle m_fallIn;
  float aiChangeTime = 0;   // since the planner's target was chosen
  float guideInterval = 0;  // since the last stroke or hint
};
