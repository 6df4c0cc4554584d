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

// The base class of roles that paint a floor (polish, cement, pool). It has a brush with a continuous trail,
// checkers (the points where it looks for open cells, which are not done yet), and a delay before it changes
// between working and pausing. It is on the worker's object.
class PaintingRole : public Component {
 public:
  using Grids = std::vector<std::shared_ptr<JudgeInteractionUseCell>>;  // one for each room

  virtual void SelfUpdate() = 0;       // called in every frame
  virtual void SelfFixedUpdate() = 0;  // called in every physics step
  virtual void SelfOnTriggerEnter(Collider* other) {}
  virtual void SelfOnTriggerExit(Collider* other) {}
  virtual void ArrowUpdate() {}
  virtual void SwitchOff() = 0;  // called when the work is over
  virtual void AIUpdate() {}     // steers a worker who has no Com_AI

  void SetPaintToolAngle(float nextRY);  // `nextRY` is the worker's yaw in degrees
  RoutineHandle Delay(float seconds, std::function<void()> action);
  void StopFallPaintIn() { m_fallIn.Stop(); }

  void OnLateFrame() override;
  void OnDebugGui() override;

 protected:
  // Shows the brush. The checkers are the active children of its child `checkersName`. Call it again to
  // change the brush.
  void TakeBrush(BaseStepClass* step, Src_BaseRoleControl* worker, Grids grids, engine::PaintBrush* brush,
                 std::string_view checkersName);

  const JudgeInteractionUseCell* GridUnderfoot() const;  // the grid of the room last entered
  void ReadCheckers();
  virtual float FeelingRadius() const { return 0; }  // how far around the brush open cells are noticed
  virtual void OnWorkBelow(Vec3 checker) {}          // called for each checker over an open cell
  int OwnCellCount() const;
  void MarkEllipse(float shareOfBrush);  // marks the cells below the brush as done

  // Calls ChangeState after `waitSeconds`. Only one change can be pending.
  void StartChange(float waitSeconds) { secondsToChange_ = waitSeconds; }
  void CancelChange() { secondsToChange_.reset(); }
  bool IsChangePending() const { return secondsToChange_.has_value(); }
  virtual void ChangeState() = 0;
  void RestartFallPaintIn(float seconds);  // prevents painting for this time

  // Finding the work that is left. `from` is the position of the worker or of the tool.
  JudgeInteractionUseCell* OpenGrid() const;  // the first grid with open cells; null if all are done
  bool MayBeSteered() const;                  // the AI steers this worker, and the work is under way
  void ChooseTargetCell(const JudgeInteractionUseCell& grid, Vec3 from);
  void PointAtWorkLeft(Vec3 from);  // shows the arrow once the player is idle for a while
  bool PointAtUpgrades();           // points the arrow to the upgrades; false if the player needs no guide
  void NoteStroke();                // resets the arrow, because the player is working

  Ref<BaseStepClass> stepLogic;
  Ref<Src_BaseRoleControl> role;
  Grids m_judgeInteractionUseCell;
  int sortId = 0;  // the ID under which the role marks cells as its own
  Ref<engine::PaintBrush> curPaintTool;
  Ref<Src_PaintContinuityDecal> paintContinuityDecal;
  bool m_isAllPaintCheckColor = false;     // every checker is over a finished cell
  bool m_isCenterPaintCheckColor = false;  // the first checker is over a finished cell
  bool canCutFallPaintAni = false;         // painting is allowed: the wait of RestartFallPaintIn is over
  std::optional<GridCell> targetCell;      // where the AI sends the worker, or the arrow points
  Vec3 targetCellPos{};

 private:
  std::vector<Ref<SceneObject>> areaCheckerCellList;
  std::optional<float> secondsToChange_;  // until ChangeState is called; empty if no change is pending
  RoutineHandle m_fallIn;
  float aiChangeTime = 0;   // seconds since the AI chose its target
  float guideInterval = 0;  // seconds since the last stroke or hint
};
