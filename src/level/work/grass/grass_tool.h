#pragma once

#include <span>

#include "framework/engine_names.h"
#include "level/progress/cell_set.h"

namespace engine {
class PaintBrush;
class AudioClip;
}  // namespace engine
class GrassStep;
class JudgeInteractionUseCell;
class LoopingAudioPlayer;
class Src_BaseRoleControl;
struct OpenParams_CutGrass;

// The base class of all tools of a GrassStep. It is on the object of the worker who uses the tool.
class GrassTool : public Component {
 public:
  virtual void SelfUpdate() = 0;
  virtual void BindArt() {}  // called when the tool in the hands has a new model
  void SwitchOff();          // called when the work is over

  void OnDebugGui() override;  // draws a box at each checker

 protected:
  void Bind(GrassStep* step, Src_BaseRoleControl* worker);  // call it first in Init
  void SetWorkTriggers(std::string_view idle, std::string_view move) const;
  LoopingAudioPlayer* CreateLoop(std::shared_ptr<engine::AudioClip> sound) const;  // null for companions

  // Makes the active children of the tool's "检测范围" the checkers: the points where it looks for work.
  void TakeCheckers(const SceneObject* tool);

  JudgeInteractionUseCell* RoomsGrid() const;  // the grid of the room last entered; may be null
  bool IsWorking() const;
  bool LooksAtWork() const;     // like IsWorking, but without flicker; for effects and sounds
  virtual void ShowWork() = 0;  // updates blades, effects and sounds

  static void Paint(engine::PaintBrush& brush, const JudgeInteractionUseCell& grid);  // on the grid's plane
  // Remembers the cut cells. The next stack of grass pops out at one of them.
  static void NoteCut(const JudgeInteractionUseCell& grid, std::span<const GridCell> cells);
  // Does nothing unless the grass consists of single objects.
  void ShowTufts(std::span<const GridCell> cells, bool shown) const;
  // Throws at most one burst per `grassCutTimeInterval`.
  void ThrowClippings(const std::shared_ptr<Template>& effect, SceneObject* node);
  bool ShowsClippings() const { return _coro_grassCutEffect.IsRunning(); }

  Ref<GrassStep> stepLogic;
  Ref<Src_BaseRoleControl> role;
  std::vector<std::shared_ptr<JudgeInteractionUseCell>> m_judgeInteractionUseCell;
  std::vector<Ref<SceneObject>> areaCheckerCellList;
  std::shared_ptr<OpenParams_CutGrass> _op;

 private:
  Routine grassCutEffect(std::shared_ptr<Template> effect, Ref<SceneObject> node);

  RoutineHandle _coro_grassCutEffect;
};
