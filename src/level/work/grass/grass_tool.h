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

// The base of what one worker does with the tool of a GrassStep. On the worker's object.
class GrassTool : public Component {
 public:
  virtual void SelfUpdate() = 0;
  virtual void BindArt() {}  // the model in the hands is a new one
  void SwitchOff();          // the work is over

  void OnDebugGui() override;  // marks the checkers

 protected:
  void Bind(GrassStep* step, Src_BaseRoleControl* worker);  // first thing in Init
  void SetWorkTriggers(std::string_view idle, std::string_view move) const;
  LoopingAudioPlayer* CreateLoop(std::shared_ptr<engine::AudioClip> sound) const;  // none but for the player

  void TakeCheckers(const SceneObject* tool);  // the active children of its "检测范围"

  JudgeInteractionUseCell* RoomsGrid() const;  // none outside all rooms, or without a checker
  bool IsWorking() const;
  bool LooksAtWork() const;     // and sounds so
  virtual void ShowWork() = 0;  // blades, effects and loops of sound follow LooksAtWork

  static void Paint(engine::PaintBrush& brush, const JudgeInteractionUseCell& grid);  // down on its plane
  // Stacks pop there.
  static void NoteCut(const JudgeInteractionUseCell& grid, std::span<const GridCell> cells);
  void ShowTufts(std::span<const GridCell> cells, bool shown) const;  // on a device that builds by cells
  void ThrowClippings(const std::shared_ptr<Template>& effect, SceneObject* node);  // once in an interval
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
