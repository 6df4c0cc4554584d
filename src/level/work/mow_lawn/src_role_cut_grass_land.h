#pragma once

#include "framework/engine_names.h"

namespace engine {
class ClipPlayer;
class PaintBrush;
}  // namespace engine
class JudgeInteractionUseCell;
class LoopingAudioPlayer;
class Src_BaseRoleControl;
class Step_CutGrassLand;
struct OpenParams_CutGrass;

// One worker's mower: it cuts the cells below it, paints the lawn short and throws clippings.
class Src_RoleCutGrassLand : public Component {
 public:
  void Init(Step_CutGrassLand* step, Src_BaseRoleControl* worker,
            std::vector<std::shared_ptr<JudgeInteractionUseCell>> cells);
  void SelfUpdate();
  bool CheckPositionHasGrass() const;
  void SwitchOff();

  void OnDebugGui() override;

 private:
  JudgeInteractionUseCell* GridWithGrass() const;  // below the mower; may be none
  bool IsWorking() const;
  void PlayAudioByState();
  void CutHeadAniHandle();
  void Paint(const JudgeInteractionUseCell& grid);
  void Cut(JudgeInteractionUseCell& grid);
  Routine grassCutEffect();

  Ref<Step_CutGrassLand> stepLogic;
  Ref<Src_BaseRoleControl> role;
  std::vector<std::shared_ptr<JudgeInteractionUseCell>> m_judgeInteractionUseCell;
  std::shared_ptr<OpenParams_CutGrass> _op;
  std::shared_ptr<Template> _effectTemplate;
  float radius_ = 0;

  Ref<SceneObject> curTool;        // the middle of the cut
  Ref<engine::PaintBrush> brush_;  // also where it feels for grass
  Ref<SceneObject> _cutToolEffectNodeTs;
  Ref<SceneObject> blade_;
  Ref<engine::ClipPlayer> shaking_;
  Ref<LoopingAudioPlayer> _loopingAudioPlayer;  // only the player's
  RoutineHandle _coro_grassCutEffect;
};
